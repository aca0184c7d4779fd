#include "Src/core/windows/Shortcuts.h"

#include "Platform/forms/Form.h"
#include "Src/core/users/Session.h"

std::function<bool()> ExecuteShortcutsForm;

static constexpr char Keys[] = "Shift+Esc";

QKeySequence GetShortcutsShortCut()
{
    return QKeySequence(Keys);
}

void AddShortcutsAction(TForm& Form)
{
    auto* Action = new TAction(
        "acShowShortcutsForm", "Бърз достъп", Keys, [] { ShowShortcutsForm(); }, &Form);
    Action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    Action->OnUpdate = [Action] { Action->setEnabled(ExecuteShortcutsForm && GetCurrentUserID() > 0); };
    Form.addAction(Action);
}

bool ShowShortcutsForm()
{
    return ExecuteShortcutsForm && GetCurrentUserID() > 0 && ExecuteShortcutsForm();
}
