import { Component, computed, type ElementRef, inject, signal, viewChild, type OnDestroy } from '@angular/core';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { arrowBack } from 'ionicons/icons';

import type { TrainingCoach } from '../../core/data/training/training-coach.record';
import type { TrainingGroup } from '../../core/data/training/training-group.record';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { SlowLineComponent } from '../../shared/slow-line.component';
import { LeagueTopbarComponent } from '../../shared/league-topbar/league-topbar.component';
import { ClassDialogComponent } from './class-dialog.component';
import { classesTopic } from './classes.topic';
import { ClassScheduleComponent } from './class-schedule.component';
import { CoachDialogComponent } from './coach-dialog.component';
import { CoachGalleryComponent } from './coach-gallery.component';
import { joiningTopic } from './joining.topic';
import { MyClassesComponent } from './my-classes.component';
import { scheduleDays } from './training-schedule.rules';

type TrainingTab = 'available' | 'mine';

const modalOpenBodyClass = 'training-modal-open';

/** The club's coaches and their classes, where players can request a spot. */
@Component({
  selector: 'app-training',
  imports: [
    ClassDialogComponent,
    ClassScheduleComponent,
    CoachDialogComponent,
    CoachGalleryComponent,
    IonContent,
    IonIcon,
    LeagueTopbarComponent,
    LoadFailedComponent,
    SlowLineComponent,
    MyClassesComponent,
    RouterLink,
  ],
  templateUrl: './training.page.html',
  styleUrl: './training.page.css',
})
export class TrainingPage implements OnDestroy {
  private readonly route = inject(ActivatedRoute);
  private readonly availableGroupsSection = viewChild<ElementRef<HTMLElement>>('availableGroups');

  protected readonly classes = classesTopic();
  protected readonly joining = joiningTopic(this.classes, () => {
    this.closeGroupDetails();
    this.openTab.set('mine');
  });

  private readonly openTab = signal<TrainingTab>('available');
  private readonly coachId = signal('');
  private readonly expandedDays = signal<ReadonlySet<number>>(new Set());
  private readonly coachDetail = signal<TrainingCoach | null>(null);
  private readonly groupDetail = signal<TrainingGroup | null>(null);
  readonly selectedTab = this.openTab.asReadonly();
  readonly selectedCoachId = this.coachId.asReadonly();
  readonly selectedCoachDetail = this.coachDetail.asReadonly();
  /** Follows changes of the class: its time may move, or its last spot may go. */
  readonly selectedGroupDetail = computed(() => {
    const opened = this.groupDetail();
    return opened && (this.classes.getGroup(opened.id) ?? opened);
  });
  readonly expandedScheduleDays = this.expandedDays.asReadonly();

  readonly visibleOpenGroups = computed(() => {
    const groups = this.classes.openGroups();
    return this.coachId() ? groups.filter((group) => group.coachId === this.coachId()) : groups;
  });
  readonly availableScheduleDays = computed(() =>
    scheduleDays(this.visibleOpenGroups(), this.classes.texts().weekdays),
  );
  protected readonly backIcon = arrowBack;

  /** An open dialog hides the notification bell, but only while the page is shown: Ionic keeps hidden pages alive. */
  ionViewWillEnter(): void {
    // A link with a class opens the player's own classes.
    if (this.route.snapshot.queryParamMap.get('groupId')?.trim()) this.openTab.set('mine');
    this.syncModalBodyClass();
  }

  ionViewDidLeave(): void {
    document.body.classList.remove(modalOpenBodyClass);
  }

  ngOnDestroy(): void {
    document.body.classList.remove(modalOpenBodyClass);
  }

  selectTab(tab: TrainingTab): void {
    this.openTab.set(tab);
    this.joining.clearMessage();
  }

  selectCoach(coachId: string): void {
    const selected = this.coachId() !== coachId;
    this.coachId.set(selected ? coachId : '');
    this.expandedDays.set(new Set());
    if (!selected) return;
    requestAnimationFrame(() =>
      this.availableGroupsSection()?.nativeElement.scrollIntoView({ behavior: 'smooth', block: 'start' }),
    );
  }

  clearCoachSelection(): void {
    this.coachId.set('');
    this.expandedDays.set(new Set());
  }

  toggleScheduleDay(weekday: number): void {
    this.expandedDays.update((days) => {
      const next = new Set(days);
      if (!next.delete(weekday)) next.add(weekday);
      return next;
    });
  }

  openCoachDetails(coach: TrainingCoach): void {
    this.coachDetail.set(coach);
    this.syncModalBodyClass();
  }

  closeCoachDetails(): void {
    this.coachDetail.set(null);
    this.syncModalBodyClass();
  }

  openGroupDetails(group: TrainingGroup): void {
    this.joining.clearMessage();
    this.groupDetail.set(group);
    this.syncModalBodyClass();
  }

  closeGroupDetails(): void {
    this.groupDetail.set(null);
    this.syncModalBodyClass();
  }

  syncModalBodyClass(): void {
    const isOpen = this.coachDetail() !== null || this.groupDetail() !== null;
    document.body.classList.toggle(modalOpenBodyClass, isOpen);
  }
}
