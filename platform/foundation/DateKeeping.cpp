#include "foundation/DateKeeping.h"

#include <sys/timex.h>

bool isDateKeptRight() {
  timex state = {};  // Asks for no change.
  return adjtimex(&state) >= 0 && !(state.status & STA_UNSYNC);
}
