#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/settings/Secret.h"

// A password that is entered and never shown again. The edit is empty and says whether there is one; typing
// replaces it, the cross deletes it.
class TSecretEdit : public TEntryControl<QLineEdit> {
    Q_OBJECT

public:
    TSecretEdit();

    QVariant Value() const;
    void SetValue(const QVariant& Value);

private:
    TSecret FSecret;
    QAction* FClear;
};
