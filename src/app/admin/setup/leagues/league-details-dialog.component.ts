import { Component, computed, input } from '@angular/core';

import { leagueInitials } from '../../../core/names/initials';
import { normalizeHex } from '../../../core/selection/colour.rules';
import { PhrasePipe } from '../../../i18n/static-ui/phrase.pipe';
import { LogoComponent } from '../../../shared/logo.component';
import { TranslatedDialogComponent } from '../../../shared/translated-dialog.component';
import { ValueDirective } from '../../../shared/value.directive';
import { leaguePresetColors, type LeagueDetailsTopic } from './league-details.topic';

@Component({
  selector: 'app-league-details-dialog',
  imports: [PhrasePipe, LogoComponent, TranslatedDialogComponent, ValueDirective],
  template: `
    @let league = details();
    <app-translated-dialog
      [eyebrow]="'Editar detalhes' | phrase"
      [heading]="league.pendingRenameLeague()?.name ?? ''"
      [closeLabel]="'Cancelar edição' | phrase"
      [open]="league.pendingRenameLeague() !== null"
      [locked]="league.renameLeagueSaving()"
      (closed)="league.cancelRenameSetupLeague()"
    >
      <ng-template>
        <p class="soft">Atualiza o nome e o avatar da liga. O nome não pode repetir outra liga deste clube.</p>
        @if (league.renameLeagueError(); as problem) {
          <p class="notice bad" role="alert">{{ problem }}</p>
        }
        <div class="avatar">
          <app-logo
            [initials]="initials()"
            [url]="league.renameLeagueLogoUrl()"
            [alt]="shownName()"
            [colour]="colour()"
          />
          <div class="choice">
            <strong>Avatar da liga</strong>
            <span class="soft small">PNG, JPG ou WebP até 512 KB.</span>
            <div class="ways">
              <label class="button quiet small">
                <span>Escolher imagem</span>
                <input
                  type="file"
                  class="visually-hidden"
                  accept="image/png,image/jpeg,image/webp"
                  (change)="league.onRenameLeagueLogoFileSelected($event)"
                />
              </label>
              <button type="button" class="button quiet small" (click)="league.removeRenameLeagueLogo()">
                Usar predefinido
              </button>
            </div>
            <div class="ways">
              @for (color of colors; track color) {
                <button
                  type="button"
                  class="colour"
                  aria-label="Escolher predefinição"
                  [style.background]="color"
                  [attr.aria-pressed]="color === league.renameLeaguePresetColor()"
                  (click)="league.selectRenameLeagueLogoPreset(color)"
                ></button>
              }
            </div>
          </div>
        </div>
        <label class="field">
          <span class="label">Novo nome da liga</span>
          <input
            class="input"
            autocapitalize="words"
            autocomplete="off"
            [appValue]="league.renameLeagueName()"
            (appValueChange)="league.onRenameLeagueNameInput($event)"
          />
        </label>
        <div class="app-dialog-foot">
          <button type="button" class="button quiet" (click)="league.cancelRenameSetupLeague()">Cancelar</button>
          <button type="button" class="button" (click)="league.confirmRenameSetupLeague()">
            {{ (league.renameLeagueSaving() ? 'A guardar...' : 'Guardar detalhes') | phrase }}
          </button>
        </div>
      </ng-template>
    </app-translated-dialog>
  `,
  styles: `
    .avatar {
      --logo-size: 84px;

      display: flex;
      gap: var(--space-4);
    }

    app-logo {
      border-radius: var(--corner-round);
    }

    .choice {
      display: grid;
      gap: var(--space-2);
    }

    .ways {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-2);
    }

    .colour {
      width: 44px;
      height: 44px;
      padding: 0;
      border: 4px solid var(--surface);
      border-radius: var(--corner-round);
    }

    .colour[aria-pressed='true'] {
      outline: 3px solid var(--ink);
      outline-offset: -2px;
    }

    label.button:focus-within {
      outline: 3px solid var(--primary-line);
      outline-offset: 2px;
    }
  `,
})
export class LeagueDetailsDialogComponent {
  readonly details = input.required<LeagueDetailsTopic>();
  protected readonly colors = leaguePresetColors;
  protected readonly shownName = computed(
    () => this.details().renameLeagueName() || (this.details().pendingRenameLeague()?.name ?? ''),
  );
  protected readonly initials = computed(() => leagueInitials(this.shownName()));
  protected readonly colour = computed(() =>
    normalizeHex(
      this.details().renameLeaguePresetColor() ?? this.details().pendingRenameLeague()?.colors.primary ?? '',
    ),
  );
}
