// MODEL SELECT: the aircraft types on offer.
#include "mcdu/common/files/type_library.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/file_list.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

// Lists the type files of the library and keeps the list in pages, with side.ModelPage choosing
// the part shown.
void BuildModels() {
  pages.ModelList = FileNames(TypeLibrary() + "*.txt");
  screen.PageText = "[clr][tit]_5_MODEL SELECT[tl6]<MENU" + FileLines(pages.ModelList, side.ModelPage);
}
