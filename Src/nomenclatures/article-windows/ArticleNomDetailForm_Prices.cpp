// The page of default prices and promotions.

#include "Src/nomenclatures/article-windows/ArticleNomDetailForm.h"

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Library/messages/WaitForm.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/labels/ArticleLabel.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

constexpr int DecidedByPromotion = 2; // the value of the options that leave a question to each promotion

const char* const DayNames[] = {"Понеделник", "Вторник", "Сряда", "Четвъртък", "Петък", "Събота", "Неделя"};

} // namespace

bool TArticleNomDetailForm::MayChangePromotions() const
{
    return FCanEdit || FIsOpen;
}

TLayoutRows TArticleNomDetailForm::PricesPage()
{
    std::vector<TLayoutRows> Days;
    for (int Day = 0; Day < 7; ++Day)
        Days.push_back({{FWeekdays[Day]}, {FWeekdayDiscounts[Day], "%"}, {FWeekdayPrices[Day], "лв."}});
    return {
        {"Своб. продажби :", edDefaultDirectSalePrice, "НЗОК :", edDefaultNZOKSalePrice},
        {acAddPromotion, acEditPromotion, acRemovePromotion, acPromoToShelf, acPrintLabel},
        {dgrPromotions},
        {Panel({{cbUseRepeatablePromotions}})},
        {Beside({{{gbRepeatablePromotionMode}},
                 {{Group("Дневни промоции", {{"От:", dtpStartTime, "До:", dtpEndTime},
                                             {"Отстъпка:", edRepeatableDiscount, "%"},
                                             {"Пром. цена:", edRepeatablePromSalePrice, "лв."}})}}})},
        {Group("Седмични промоции", {{Beside(Days)}})},
        {cbLimitSalePriceToSupplierPrice},
        {chbIsHardDiscountPercent},
    };
}

void TArticleNomDetailForm::ServePromotions()
{
    const char* const Keys[] = {"Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"};
    for (int Day = 0; Day < 7; ++Day) {
        const QByteArray Key = Keys[Day];
        TWeekdayPromotion& Promotion = FRepeatable.Weekdays[Day];
        FWeekdays[Day] = TakeControl("cb" + Key, new TDVObjectCheckBox(DayNames[Day], "Enabled"));
        FWeekdayDiscounts[Day] =
            TakeControl("ed" + Key + "Discount", new TDVObjectEdit("Discount", "0.##", UpTo100Percent));
        FWeekdayPrices[Day] =
            TakeControl("ed" + Key + "Price", new TDVObjectEdit("PromSalePrice", "0.00", NotNegative));
        for (QWidget* Edit : {FWeekdayDiscounts[Day], FWeekdayPrices[Day]})
            Edit->setMaximumWidth(fontMetrics().horizontalAdvance("00000,00"));
        for (IObjectControl* Control : {static_cast<IObjectControl*>(FWeekdays[Day]),
                                        static_cast<IObjectControl*>(FWeekdayDiscounts[Day]),
                                        static_cast<IObjectControl*>(FWeekdayPrices[Day])})
            Control->SetDataObject(&Promotion);
    }
    for (IObjectControl* Control : std::initializer_list<IObjectControl*>{
             cbUseRepeatablePromotions, gbRepeatablePromotionMode, dtpStartTime, dtpEndTime,
             edRepeatableDiscount, edRepeatablePromSalePrice, cbLimitSalePriceToSupplierPrice,
             chbIsHardDiscountPercent})
        Control->SetDataObject(&FRepeatable);

    const bool LimitIsOwn = GeneralOptions->LimitSalePriceToSupplierPriceInDirectSale() &&
                            GeneralOptions->SingleArticlePromOptions() == DecidedByPromotion;
    const bool HardnessIsOwn =
        GeneralOptions->ArticlePromotionDiscountLimitationOptions() == DecidedByPromotion;
    dgrPromotions->Change("IS_S_PR_LIMITTED_TO_SUPP_PRICE", Editable(LimitIsOwn));
    dgrPromotions->Change("IS_HARD_DISCOUNT_PERCENT", Editable(HardnessIsOwn));
    cbLimitSalePriceToSupplierPrice->setVisible(LimitIsOwn);
    chbIsHardDiscountPercent->setVisible(HardnessIsOwn);

    ShowObjects(*dgrPromotions, FArticle.Promotions).BeforePost = [this] {
        for (const TArticlePromotion& Promotion : FArticle.Promotions)
            if (Promotion.IsModified() || Promotion.ID() < 1)
                Promotion.Check();
    };
    dgrPromotions->SetReadOnly(!MayChangePromotions());
    dgrPromotions->MayInsert = dgrPromotions->MayDelete = MayChangePromotions();
}

void TArticleNomDetailForm::ApplyPromotionMode()
{
    const bool IsOn = MayChangePromotions() && FRepeatable.GiveRepeatablePromotion();
    const bool HasDays = IsOn && FRepeatable.RepeatablePromotionsType() != rptDayly;
    const bool HasHours = IsOn && FRepeatable.RepeatablePromotionsType() != rptWeekly;
    cbUseRepeatablePromotions->setEnabled(MayChangePromotions());
    for (QWidget* Control : std::initializer_list<QWidget*>{
             gbRepeatablePromotionMode, cbLimitSalePriceToSupplierPrice, chbIsHardDiscountPercent})
        Control->setEnabled(IsOn);
    for (QWidget* Control : std::initializer_list<QWidget*>{dtpStartTime, dtpEndTime, edRepeatableDiscount,
                                                            edRepeatablePromSalePrice})
        Control->setEnabled(HasHours);
    for (int Day = 0; Day < 7; ++Day) {
        FWeekdays[Day]->setEnabled(HasDays);
        FWeekdayDiscounts[Day]->setEnabled(HasDays && FRepeatable.Weekdays[Day].Enabled());
        FWeekdayPrices[Day]->setEnabled(HasDays && FRepeatable.Weekdays[Day].Enabled());
    }
}

QWidget* TArticleNomDetailForm::FaultyWeekday()
{
    if (!FRepeatable.GiveRepeatablePromotion() || FRepeatable.RepeatablePromotionsType() != rptWeekly)
        return nullptr;
    for (int Day = 0; Day < 7; ++Day)
        if (const TWeekdayPromotion& Promotion = FRepeatable.Weekdays[Day];
            Promotion.Enabled() && (Promotion.Discount() < 0 || Promotion.Discount() > 100))
            return FWeekdayDiscounts[Day];
    return nullptr;
}

void TArticleNomDetailForm::acPromoToShelfExecute()
{
    dgrPromotions->DataSet()->CheckBrowse(); // takes over the row that the user is still in
    int ShelfID = FArticle.SHELF_ID();
    if (!SelectShelf(ShelfID))
        return;
    const QString Shelf = GetShelfName(ShelfID);
    const int Goods =
        GetQueryValue("SELECT COUNT(*) FROM ARTICLE WHERE SHELF_ID = :ID", {{"ID", ShelfID}}).toInt();
    QStringList Prices;
    for (const TArticlePromotion& Promotion : FArticle.Promotions)
        if (Promotion.PROMOTION_SALE_PRICE() > 0)
            Prices += Format("%.2f лв.", {Promotion.PROMOTION_SALE_PRICE()});
    const int Answer = ConfirmYesNoCancelWithCare(
        QString("Текущите условия на промоция%1 ще важат за всички стоки от рафт \"%2\" (%3 бр.).\r\n"
                "Да бъдат ли заместени сегашните им промоции?\r\n"
                "  ДА - ще бъдат заместени и не могат да бъдат върнати\r\n"
                "  НЕ - ще бъдат добавени към съществуващите на всяка стока")
            .arg(Prices.isEmpty() ? "" : " с цена " + Prices.join(", "), Shelf, QString::number(Goods)));
    if (Answer == mrCancel)
        return;

    bool IsAmongThem = false;
    {
        TDVExecWaitForm Wait(QString("Прилагане на промоции за рафт %1...").arg(Shelf));
        Wait.Show();
        ChangeDatabase({lkArticles}, [&] {
            const auto Articles = OpenQuery("SELECT ID FROM ARTICLE WHERE SHELF_ID = :ID", {{"ID", ShelfID}});
            const int Count = Articles->RowCount();
            for (Articles->First(); !Articles->IsEof(); Articles->Next()) {
                Wait.SetProgress(Articles->Row(), Count);
                const int ID = Articles->Field(0).AsInteger();
                IsAmongThem |= ID == FArticle.ID();
                TArticlePromotions Promotions;
                Promotions.Load(ID);
                if (Answer == mrYes) {
                    Promotions.ReplaceWithCopies(FArticle.Promotions);
                    FRepeatable.Save(ID); // with the values in the window
                } else {
                    Promotions.AppendCopies(FArticle.Promotions);
                }
                Promotions.Save(ID);
            }
        });
    }
    if (IsAmongThem) { // the article's own promotions are stored now, too
        FArticle.Promotions.Load(FArticle.ID());
        dgrPromotions->DataSet()->Refresh();
    }
    ShowInfo("Промоционалните условия са успешно указани!");
}

void TArticleNomDetailForm::acPrintLabelExecute()
{
    dgrPromotions->DataSet()->CheckBrowse();
    if (FArticle.IsModified())
        throw EError("Променили сте стоката. Първо я запишете, за да е етикетът с това, което важи.");
    PrintArticleLabel(FArticle);
}
