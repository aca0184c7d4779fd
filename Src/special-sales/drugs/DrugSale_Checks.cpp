#include "Src/special-sales/drugs/DrugSale.h"

#include "Src/core/codes/Identifiers.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

constexpr int DaysBetweenPurchases = 30;

bool StaysFor(const QString& Doubt, TMsgDlgType Type = mtConfirmation)
{
    return ConfirmStaying(Doubt + "\r\n\r\nЖелаете ли да останете в рецептата?", Type);
}

QString Refused(const char* Property, const QString& Why)
{
    ShowError(Why);
    return Property;
}

} // namespace

std::optional<TFaultyField> TDrugSale::FindFault() const
{
    if (const QString Property = FindHeadFault(); !Property.isEmpty())
        return TFaultyField{Property};
    for (int Index = 0; Index < Lines().size(); ++Index)
        if (const QString Property = FindLineFault(Index); !Property.isEmpty())
            return TFaultyField{Property, Index};
    return {};
}

QString TDrugSale::FindHeadFault() const
{
    if (Customer.ID() < 0)
        return Refused("PatientEGN",
                       "Не е въведен/избран клиент. В рецептата е задължително въвеждането на клиент.\r\n"
                       "Можете да изберете от съществуващите (F1).");
    if (!Customer.IsPatient())
        return Refused("PatientEGN",
                       "Избраният от вас клиент няма въведено ЕГН!\r\n"
                       "Трябва да въведете ЕГН за да ви бъде отпечатано в справка \"Специален Регистър\".\r\n"
                       "Използвайте F6 за редакция на данните на въведеният от вас клиент.");

    if (FormNo().isEmpty() &&
        StaysFor(
            "Не е въведен номер на рецептурната бланка!\r\nТрябва да въведете номер на рецептурната бланка "
            "за да ви бъде отпечатан в справка \"Специален Регистър\"."))
        return "FormNo";
    if (QueryHasRows("SELECT 1 FROM DRUG_SALE DS WHERE DS.ID <> :ID AND DS.FORM_NO = :FORM_NO AND " +
                         DrugSaleStands,
                     {{"ID", ID()}, {"FORM_NO", FormNo()}}) &&
        StaysFor("Съществува предишно-обслужена рецепта с такъв номер на рецептурната бланка.\r\n"
                 "Твърде вероятно е рецептата да е фалшифицирана от пациента."))
        return "FormNo";

    const qint64 DaysOld = PrescriptionDate().daysTo(SaleDate().date());
    const int ValidDays = GeneralOptions->DrugPrescriptionPeriod();
    if (DaysOld < 0)
        return Refused("PrescriptionDate",
                       "Датата на изписване на рецептата не трябва да е по-късна от датата на продажбата!");
    if (DaysOld >= ValidDays &&
        StaysFor(
            Format(
                "РЦЗ забранява обслужването на рецепти след изтичане на %u дневен срок от тяхното изписване!",
                {ValidDays}),
            mtError))
        return "PrescriptionDate";

    const QString Region = Doctor.PracticeNo().left(2);
    if (!Region.isEmpty() && Region != GeneralOptions->PHARMACY_NO().left(2) &&
        StaysFor(
            "Рецептата трябва да се обслужва по местоживеене. Лекарската практика на лекаря не съответства "
            "на адреса на вашата аптека!",
            mtError))
        return "EGN";

    if (!IsValidDispenserUIN(DispenserUIN()))
        return Refused("DispenserUIN", "РЦЗ забранява обслужването на рецепти без УИН на фармацевта!");
    return {};
}

QString TDrugSale::FindLineFault(int Index) const
{
    const TArticle& Article = Item(Index).Article;
    const int No = Index + 1;
    if (Item(Index).Quantity() == 0)
        return Refused(
            "Quantity",
            Format("Не е въведено количество за лекарство %u.\r\nАко желаете да откажете продажбата на това "
                   "лекарство можете да го изтриете, в противен случай въведете количество.",
                   {No}));
    if (!Article.IS_DRUG())
        return Refused(
            "ARTICLE_ID",
            Format("Лекарство %u не е опиат! В тази рецепта могат да се изписват само опиати.", {No}));
    if (Article.DRUG_TYPE_ID() != DrugSaleTypeID())
        return Refused(
            "ARTICLE_ID",
            Format(
                "Лекарство %u не може да бъде изписвано на такава рецепта. Трябва да бъде изписано на %s рецепта",
                {No, Article.DRUG_TYPE_ID() == GreenForm ? "зелена" : "жълта"}));
    for (int Above = 0; Above < Index; ++Above)
        if (Item(Above).Article.ID() == Article.ID())
            return Refused("ARTICLE_ID",
                           Format("Лекарство %u е вече изписано. В една и съща рецепта не може да се "
                                  "изписват еднакви лекарства.",
                                  {No}));
    return StaysForRecentPurchases(Index) ? "ARTICLE_ID" : QString();
}

// Asks about drugs that the patient got recently. What he has brought back doesn't count.
bool TDrugSale::StaysForRecentPurchases(int Index) const
{
    const QDate Day = SaleDate().date();
    const auto Earlier = OpenQuery(R"(
        SELECT DS.SALE_DOC_NO, DS.PRESCRIPTION_DATE, S.SALE_DATE,
               SUM(I.GIVEN_QUANTITY + (SELECT COALESCE(SUM(C.DELTA_QUANTITY), 0)
                                       FROM SALE_COR_ITEM C
                                       WHERE C.SALE_ITEM_ID = I.ID)) KEPT
        FROM SALE S
        INNER JOIN DRUG_SALE DS ON DS.ID = S.ID
        INNER JOIN SALE_ITEM I ON I.SALE_ID = S.ID AND I.ARTICLE_ID + 0 = :ARTICLE_ID
        WHERE S.CUSTOMER_ID = :CUSTOMER_ID AND S.ID <> :ID AND S.SALE_DATE >= :START_DATE AND S.SALE_DATE < :END_DATE
        GROUP BY S.DOCUMENT_NO, DS.SALE_DOC_NO, DS.PRESCRIPTION_DATE, S.SALE_DATE
        ORDER BY S.DOCUMENT_NO)",
                                   {{"ARTICLE_ID", Item(Index).Article.ID()},
                                    {"CUSTOMER_ID", Customer.ID()},
                                    {"ID", ID()},
                                    {"START_DATE", Day.addDays(-DaysBetweenPurchases).startOfDay()},
                                    {"END_DATE", Day.addDays(1).startOfDay()}});
    int Bought = 0;
    QString Sales;
    for (TDataSet& Row = *Earlier; !Row.IsEof(); Row.Next()) {
        if (Row["KEPT"].AsInteger() == 0)
            continue;
        Bought += Row["KEPT"].AsInteger();
        Sales +=
            Format("RpNo.: %d\tRp.Дата: %s\tДата на изп.: %s\r\n",
                   {Row["SALE_DOC_NO"].AsInteger(), Row["PRESCRIPTION_DATE"].AsDate().toString("dd.MM.yyyy"),
                    Row["SALE_DATE"].AsDate().toString("dd.MM.yyyy")});
    }
    return Bought > 0 &&
           ConfirmStaying(Format(
               "Този пациент вече има закупени %u табл./амп. от лекарство %u през последните %u дни.\r\n\r\n"
               "Желаете ли да останете в рецептата (и евентуално да изтриете този продукт)?\r\n\r\n%s",
               {Bought, Index + 1, DaysBetweenPurchases, Sales}));
}
