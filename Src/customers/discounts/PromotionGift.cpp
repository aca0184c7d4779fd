#include "Src/customers/Customers.h"

#include "Platform/forms/Form.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QPainter>

namespace {

// A picture that the customer can see across the counter. Any key or a click closes it.
class TPromotionGiftForm : public TForm {
public:
    TPromotionGiftForm() : TForm("Подарък")
    {
        setObjectName("PromotionGiftForm");
        setWindowFlag(Qt::FramelessWindowHint);
        setFixedSize(Canvas * fontMetrics().height() / 4);
    }

protected:
    bool KeyPreview(QKeyEvent&) override
    {
        CloseWith(mrOk);
        return true;
    }
    void mouseReleaseEvent(QMouseEvent*) override { CloseWith(mrOk); }

    void paintEvent(QPaintEvent*) override
    {
        const QColor Paper(255, 246, 222), Box(200, 40, 55), Ribbon(250, 200, 60);
        QPainter Painter(this);
        Painter.setRenderHint(QPainter::Antialiasing);
        Painter.setWindow(QRect({}, Canvas));
        Painter.setPen(QPen(Box, 2));
        Painter.setBrush(Paper);
        Painter.drawRect(Painter.window());
        Painter.setPen(QPen(Ribbon, 3));
        Painter.drawEllipse(QPoint(61, 15), 8, 5);
        Painter.drawEllipse(QPoint(79, 15), 8, 5);
        Painter.fillRect(46, 20, 48, 10, Box);
        Painter.fillRect(50, 31, 40, 30, Box);
        Painter.fillRect(66, 18, 8, 43, Ribbon);

        QFont Letters = font();
        Letters.setBold(true);
        Letters.setPixelSize(10);
        Painter.setFont(Letters);
        Painter.setPen(Box);
        Painter.drawText(QRect(0, 64, Canvas.width(), 32), Qt::AlignCenter, "Честито!\nПолучавате подарък");
    }

private:
    static constexpr QSize Canvas{140, 100};
};

} // namespace

bool CheckPromotionGift(int SaleTypeID)
{
    if ((SaleTypeID == 1 && GeneralOptions->GIFT_PROMOTION_SALE_COUNT() == 0) ||
        (SaleTypeID == 2 && GeneralOptions->GIFT_PROMOTION_PRESCR_COUNT() == 0))
        return false;
    bool IsDue = false;
    ChangeDatabase({lkSettings}, [&] {
        IsDue = IsTrue(
            ExecStoredProc("SP_CHECK_PROMOTION_GIFT", {{"ASALE_TYPE_ID", SaleTypeID}})["ARES"].toString());
    });
    if (IsDue)
        TPromotionGiftForm().ShowModal();
    return IsDue;
}
