import { Component, computed, input } from '@angular/core';

import { clubInitials } from '../../core/names/initials';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { LogoComponent } from '../../shared/logo.component';
import { TranslatedDialogComponent } from '../../shared/translated-dialog.component';
import { ValueDirective } from '../../shared/value.directive';
import type { ClubDetailsTopic } from './club-details.topic';

/** Edits the club's name and logo. */
@Component({
  selector: 'app-club-details-dialog',
  imports: [PhrasePipe, LogoComponent, TranslatedDialogComponent, ValueDirective],
  template: `
    @let details = club();
    <app-translated-dialog
      [eyebrow]="'Clube' | phrase"
      [heading]="'Editar clube' | phrase"
      [closeLabel]="'Fechar edição do clube' | phrase"
      [open]="details.adminClubDetailsOpen()"
      [locked]="details.adminClubSaving()"
      (closed)="details.closeAdminClubDetails()"
    >
      <ng-template>
        <div class="logo">
          <app-logo
            [initials]="initials()"
            [url]="details.adminClubLogoUrl()"
            [alt]="details.adminClubName()"
            [colour]="colour()"
          />
          <div class="choices">
            <label class="button quiet">
              <span>Alterar Imagem</span>
              <input
                type="file"
                class="visually-hidden"
                accept="image/png,image/jpeg,image/webp"
                (change)="details.onAdminClubLogoFileSelected($event)"
              />
            </label>
            <button type="button" class="button link" (click)="details.removeAdminClubLogo()">Predefinido</button>
          </div>
        </div>
        @if (details.adminClubError(); as problem) {
          <p class="notice bad" role="alert">{{ problem }}</p>
        }
        <label class="field">
          <span class="label">Nome do clube</span>
          <input
            class="input"
            autocapitalize="words"
            maxlength="120"
            autocomplete="off"
            [appValue]="details.adminClubName()"
            (input)="details.onAdminClubNameInput($event)"
          />
        </label>
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="details.closeAdminClubDetails()">Cancelar</button>
          <button type="button" class="button" (click)="details.saveAdminClubDetails()">
            {{ (details.adminClubSaving() ? 'A guardar...' : 'Guardar') | phrase }}
          </button>
        </div>
      </ng-template>
    </app-translated-dialog>
  `,
  styles: `
    .logo {
      --logo-size: 84px;

      display: flex;
      align-items: center;
      gap: var(--space-4);
    }

    .choices {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
    }

    label.button:focus-within {
      outline: 3px solid var(--primary-line);
      outline-offset: 2px;
    }
  `,
})
export class ClubDetailsDialogComponent {
  readonly club = input.required<ClubDetailsTopic>();
  readonly colour = input.required<string>();
  protected readonly initials = computed(() => clubInitials(this.club().adminClubName()));
}
