#pragma once

#include "Platform/reports/ReportPages.h"

#include <QAbstractScrollArea>
#include <QTimer>

// The pages of a report below each other on the screen. They are made while the user looks at the first one.
class TPageView : public QAbstractScrollArea {
    Q_OBJECT

public:
    explicit TPageView(QWidget* Owner = nullptr);

    void Show(std::unique_ptr<TReportPages> Pages); // stays at the place where the last ones were looked at
    TReportPages* Pages() const { return FPages.get(); }

    enum EFit { Width, WholePage, Fixed };
    void SetZoom(EFit Fit, qreal Percent = 100);
    qreal Zoom() const { return FZoom; } // in percent of the paper's size

    int Page() const; // the one that is seen, from 0
    void GoTo(int Page);

    // Goes to the next place of the text, behind the last found one; false when there is none.
    bool Find(const QString& Text);

signals:
    void Changed(); // another page is seen, or there are more of them

protected:
    void paintEvent(QPaintEvent* Event) override;
    void resizeEvent(QResizeEvent* Event) override;
    void wheelEvent(QWheelEvent* Event) override;
    void keyPressEvent(QKeyEvent* Event) override;

private:
    void Renew();
    void MakeMore();
    qreal DotsPerMm() const;
    QRectF PlaceOf(int Page) const; // on the widget

    struct TFound {
        int Page = 0;
        int Text = -1; // among the texts of the page
        QRectF Place;
    };

    std::unique_ptr<TReportPages> FPages;
    QTimer FMaking;
    EFit FFit = Width;
    qreal FZoom = 100;
    TFound FFound;
    QString FSought;
};
