#pragma once

#include <QLabel>

// A line right under the title bar for what must not be overlooked there, such as the supplier of a delivery
// that is being confirmed. An empty text takes no room. A window lays it out first:
//
//     CONTROL(TCaptionHighlight, lblSupplier);
//     Lay({{lblSupplier}, ...});
class TCaptionHighlight : public QLabel {
    Q_OBJECT

public:
    explicit TCaptionHighlight(const QString& Text = {});
    void SetText(const QString& Text);
};
