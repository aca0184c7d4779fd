#include "Src/core/windows/ControlEnabling.h"

#include "Platform/forms/Action.h"
#include "Platform/forms/Layout.h"

#include <QWidget>

void SetControlEnabled(QWidget& Control, bool Enabled)
{
    if (TAction* Action = ActionOf(Control))
        Action->SetSuspended(!Enabled);
    else
        Control.setEnabled(Enabled);
}

void SetChildControlsEnabled(QWidget& Container, bool Enabled)
{
    for (QWidget* Child : Container.findChildren<QWidget*>(Qt::FindDirectChildrenOnly))
        if (!Child->isWindow())
            SetControlsEnabled(*Child, Enabled);
}

void SetControlsEnabled(QWidget& Control, bool Enabled)
{
    SetControlEnabled(Control, Enabled);
    SetChildControlsEnabled(Control, Enabled);
}
