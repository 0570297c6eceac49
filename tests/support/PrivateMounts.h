#pragma once

/// From here on nobody else sees what the running process mounts, and it's gone with the process. To be
/// called in a `Fork`.
void startPrivateMounts();

/// Whether this machine lets tests mount anything; those that need it are skipped elsewhere.
bool canMountPrivately();
