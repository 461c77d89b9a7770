/*
 * Runs Clean once, on the command line of this program.
 */
#include "cleaner/cleaner.h"
#include "platform/process.h"

int main() {
  Clean(platform::CommandLine());
}
