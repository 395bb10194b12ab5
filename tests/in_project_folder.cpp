// Test programs run in the project's folder, wherever they are started. Only this file knows where that is: the others
// compile to the same in every working copy.

#include <unistd.h>

static const int moved = chdir(PROJECT_FOLDER);
