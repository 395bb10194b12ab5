// Makes test programs run in the project's folder, wherever they are started. Only this file contains the folder's
// path, so that all others compile to the same result in every working copy.

#include <unistd.h>

static const int moved = chdir(PROJECT_FOLDER);
