#pragma once

#include "Platform/grid/GridColumn.h"
#include "Src/verification/packs/EMVSInfo.h"

#include <QLabel>

// How the state of packs looks, in every window alike.

QIcon PackStatusIcon(TBarcodesStatus Status);
TColumnWord PackStatusPictures(); // for a column of such states

struct TPackColours {
    QColor Background;
    QColor Text;
};

// The verification system says with each answer how it shall
// be shown. Both colours are invalid for an unknown index.
TPackColours ColoursOfIndex(int ColorIndex);

// A message that is seen from afar. Hidden while it has no text.
class TPackMessage : public QLabel {
    Q_OBJECT

public:
    enum EKind { Success, Failure, Sending, Warning };

    TPackMessage();
    void Show(const QString& Text, EKind Kind, int ColorIndex = -1);
};

void Paint(QWidget& Widget, const TPackColours& Colours);
