#pragma once

/// Whether the system keeps its date right by asking others, as most do over the network. Not once somebody
/// has set the date by hand, until it asks again.
bool isDateKeptRight();
