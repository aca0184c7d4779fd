#include "Platform/grid/TitleHints.h"

#include "Platform/grid/Grid.h"

#include <QHeaderView>
#include <QHelpEvent>
#include <QToolTip>

namespace {

class TTitleHints : public QObject {
public:
    TTitleHints(TGrid& Grid, const QHash<QString, QString>& Hints)
        : QObject(&Grid), FGrid(Grid), FHints(Hints)
    {}

protected:
    bool eventFilter(QObject*, QEvent* Event) override
    {
        if (Event->type() != QEvent::ToolTip)
            return false;
        const auto& Asked = static_cast<const QHelpEvent&>(*Event);
        const int Column = FGrid.horizontalHeader()->logicalIndexAt(Asked.pos());
        QToolTip::showText(Asked.globalPos(),
                           Column < 0 ? QString() : FHints.value(FGrid.Columns()[Column].Field));
        return true;
    }

private:
    TGrid& FGrid;
    const QHash<QString, QString> FHints;
};

} // namespace

void SetTitleHints(TGrid& Grid, const QHash<QString, QString>& Hints)
{
    Grid.horizontalHeader()->viewport()->installEventFilter(new TTitleHints(Grid, Hints));
}
