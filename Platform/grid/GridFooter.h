#pragma once

#include <QBasicTimer>
#include <QWidget>

#include <vector>

class TGrid;
class TGridModel;

// The row of sums, counts and texts under a grid's columns.
// A long text runs on under neighbours that have none.
//
// Sums and counts need every row. Where the data set hasn't read them all, the footer shows "…" and reads on
// a little whenever the program is idle; painting never waits for it. Whoever knows the sums already gives
// them by FooterBy.
class TGridFooter : public QWidget {
    Q_OBJECT

public:
    TGridFooter(TGrid* Grid, TGridModel* Model);

    bool IsNeeded() const;
    QString Text(int Column);
    void Renew();

    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* Event) override;
    void timerEvent(QTimerEvent* Event) override;
    void showEvent(QShowEvent*) override { Renew(); }

private:
    bool CountsRows() const;
    QString Compute(int Column) const;
    QRect Room(int Column, int Width);

    TGrid* FGrid;
    TGridModel* FModel;
    std::vector<QString> FTexts;
    bool FStale = true;
    QBasicTimer FReading;
};
