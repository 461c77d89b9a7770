// The list of numbered messages.
#include <algorithm>

#include "mcdu/common/paging.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

// Clears withdrawn messages out of the queue, brings the page number into range and then lists
// that page's messages.
void BuildMessages() {
  List<MsgRec>& queue = screen.MsgQueue;
  // Runs from the end so that a removal does not shift entries still to be checked.
  for (int i = queue.Last(); i > 0; --i)
    if (queue[i].Number == 0) queue.Remove(i);  // RemoveMsg has taken it back

  // An empty queue still counts as one page, because clamp needs an upper bound no lower than 1.
  const int lastPage = std::max(PagesFor(queue.Last(), kMessagesOnPage), 1);
  side.MessagePage = static_cast<int16_t>(std::clamp<int>(side.MessagePage, 1, lastPage));
  screen.PageText = "[clr][tit]_5_MESSAGES[pag]" + std::to_string(side.MessagePage) + "[tl6]< INDEX";
  for (int line = 1; line <= kMessagesOnPage; ++line) {
    const int i = (side.MessagePage - 1) * kMessagesOnPage + line;
    if (!queue.Has(i)) break;
    screen.PageText += Tag("tl", line) + queue[i].Text;
    if (queue[i].Clearable) screen.PageText += Tag("tr", line) + "CLR >";
  }
}
