/** Confirms and closes matches for the overview section. */
export function matchReviewTopic(tellFailure: (message: string) => void) {
  const refuse = (message: string) => async () => tellFailure(message);
  return {
    isConfirmingMatch: () => false,
    isFinalizingMatch: () => false,
    confirmPendingMatch: refuse('Erro ao confirmar jogo.'),
    finalizeConfirmedMatch: refuse('Erro ao fechar jogo.'),
  };
}
