#include "Src/chain/loyalty/PointsToDiscountForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/values/Format.h"
#include "Src/fiscal/documents/Cents.h"

#include <QLineEdit>

#include <cmath>

constexpr int MillionthsOfAUnit = 100; // Currency counts ten-thousandths

TLoyaltyPointsToDiscountConversionForm::TLoyaltyPointsToDiscountConversionForm(Currency Total,
                                                                               double PointValue,
                                                                               double PointsOnCard)
    : TForm("Преобразуване на точки в ст-ст отстъпка (лв.)"),
      FTotal(Total),
      FPointValue(std::llround(PointValue * 1000000))
{
    if (FPointValue < 1)
        throw EError("Няма указани настройки за коефициент при преобразуване на точки в отстъпка!");
    const qint64 Needed = (Total.Units() * MillionthsOfAUnit + FPointValue - 1) / FPointValue;
    const auto Most =
        int(std::clamp<double>(std::trunc(PointsOnCard), 0, double(std::min<qint64>(Needed, INT_MAX))));

    lblPointsAccumulated->setText(QString::number(qint64(PointsOnCard)));
    lblConversionCoeff->setText(QLocale().toString(PointValue, 'g', 6));
    lblSaleTotal->setText(FormatFloat("0.00", Total));
    // A number above the most becomes the most, instead of being refused digit by digit.
    edUsedPoints->setRange(0, INT_MAX);
    connect(edUsedPoints, &QSpinBox::valueChanged, this, [this, Most](int Points) {
        if (Points > Most)
            edUsedPoints->setValue(Most);
        else
            ShowSums();
    });
    // An empty field means no points. By itself it would keep the former number.
    connect(edUsedPoints->findChild<QLineEdit*>(), &QLineEdit::textEdited, this, [this](const QString& Text) {
        if (Text.isEmpty()) {
            edUsedPoints->setValue(0);
            edUsedPoints->selectAll();
        }
    });
    Lay({{"Натрупани точки :", lblPointsAccumulated},
         {"Коеф. на преобразуване :", lblConversionCoeff},
         {"Използвани точки :", edUsedPoints},
         {"Отстъпка (лв.) :", lblDiscountSum},
         {"Неизползвана сума :", lblUnusedSum},
         {"Стойност на продажбата :", lblSaleTotal},
         {"Сума клиент :", lblCustomerSum},
         {acOk, acCancel}});
    setMinimumWidth(fontMetrics().horizontalAdvance(windowTitle()) * 3 / 2); // room for the title's buttons
    acOk->OnUpdate = [this] { acOk->setEnabled(GetDiscountSum() > 0); }; // points for nothing would be lost
    ShowSums();
    edUsedPoints->setValue(Most);
    edUsedPoints->selectAll();
    edUsedPoints->setFocus();
}

// Who gives none goes on without a discount.
bool TLoyaltyPointsToDiscountConversionForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsPlainEnter(Key) || !edUsedPoints->hasFocus() || GetDiscountSum() > 0)
        return false;
    acCancel->Execute();
    return true;
}

Currency TLoyaltyPointsToDiscountConversionForm::Worth() const
{
    return Currency::FromUnits((UsedPoints() * FPointValue + MillionthsOfAUnit / 2) / MillionthsOfAUnit);
}

Currency TLoyaltyPointsToDiscountConversionForm::GetDiscountSum() const
{
    return ToCents(std::min(Worth(), FTotal));
}

void TLoyaltyPointsToDiscountConversionForm::ShowSums()
{
    const Currency Sum = Worth();
    const auto Colour = [](QLabel* Label, bool IsRed) { Label->setStyleSheet(IsRed ? "color: red" : ""); };
    lblDiscountSum->setText(FormatFloat("0.00", GetDiscountSum()));
    Colour(lblDiscountSum, Sum >= FTotal);
    lblUnusedSum->setText(Sum > FTotal ? FormatFloat("0.00", Sum - FTotal) : "-");
    Colour(lblUnusedSum, Sum > FTotal);
    lblCustomerSum->setText(FormatFloat("0.00", FTotal - GetDiscountSum()));
    acOk->Renew();
}
