/*
 * Joins inset, full width and ground into one modifier for each kind of card, so the pages needn't
 * repeat the measures.
 */
#include "TidewellUI/Page/Cards.h"

Modifier rowCard(RowCard card) {
  // The padding comes before the frame, so the least height of 50 includes the insets.
  return padding({.horizontal = 18, .vertical = card.verticalInset})
         | frame({.maxWidth = unlimited, .minHeight = 50, .alignment = Alignment::leading})
         | background(card.backdrop) | tidewellSurface(card.ground, RowCard::cornerRadius);
}

Modifier largeCard(double inset) {
  return padding(inset) | fillWidth(Alignment::leading) | tidewellSurface(TidewellSurfaceLevel::grouped, 30);
}

Modifier noteBox(Padding inset) {
  return padding(inset) | fillWidth(Alignment::leading) | tidewellSurface(TidewellSurfaceLevel::grouped, 10);
}
