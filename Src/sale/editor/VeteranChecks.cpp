#include "Src/sale/editor/VeteranChecks.h"

#include "Library/values/Rounding.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/customers/patients/PatientChecks.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QRegularExpression>

namespace {

bool StaysForList(const QString& Pattern, const QStringList& Rows)
{
    constexpr int Longest = 20;
    const QStringList Shown = Rows.size() > Longest ? Rows.first(Longest) << "..." : Rows;
    return !Rows.isEmpty() && StaysBecause(Format(Pattern, {Shown.join("\r\n")}));
}

bool IsAllowedGeneric(const QString& Name)
{
    return !Name.trimmed().isEmpty() &&
           QueryHasRows("SELECT 1 FROM VETERAN_GENERICA WHERE GENERICA CONTAINING :NAME",
                        {{"NAME", Name.trimmed()}});
}

} // namespace

bool StaysBecause(const QString& Doubt)
{
    return ConfirmStaying(Doubt + "\r\nЖелаете ли да останете в рецептата?");
}

bool DoubtsBooklet(const TSale& Sale)
{
    return (Sale.Customer.VeteranBookletNo().isEmpty() || !Sale.Customer.VeteranBookletDate().isValid()) &&
           ConfirmStaying("Не са въведени номер и/или дата на издаване на рецептурна книжка за ветерана!\r\n"
                          "Желаете ли да останете в рецептата и да коригирате данните?");
}

bool DoubtsValidity(const TSale& Sale)
{
    const QString Contract =
        "Според чл.3 ал.6 от ДОГОВОР за отпускане на лек. продукти на ветераните от войните: \r\nРецептите, на "
        "които са предписани лекарствени продукти на ветераните от войните, имат срок на \r\nвалидност до 15 дни "
        "от датата на издаване - за острите заболявания, и до 30 дни - за хроничните заболявания.";
    const qint64 Days = Sale.PrescriptionDate().daysTo(Sale.SaleDate().date()) + 1;
    if (Days > 30 &&
        StaysBecause(Format("Изминали са повече от %d дни от датата на издаването на рецептата.\r\n", {30}) +
                     Contract))
        return true;
    return Days > 15 &&
           StaysBecause(
               Format("ВНИМАНИЕ: Изминали са %d дни от издаването на рецептата.\r\n", {Days}) + Contract +
               "\r\nПрепоръчително е да проверите типа на заболяването, за което е издадена рецептата.");
}

bool DoubtsGenerics(const TSale& Sale)
{
    if (!AppOptions->CheckVeteranArticleGenerica())
        return false;
    QStringList Without, NotAllowed;
    for (const TSaleItem& Line : Sale.Items) {
        const QString Generics = Line.Article.GENERICA().trimmed();
        const QString Row = Format("%d %s", {Line.Article.ID(), Line.Article.CYR_NAME()});
        if (Generics.isEmpty())
            Without << Row;
        else if (std::ranges::none_of(Generics.split(QRegularExpression("[,;]")), IsAllowedGeneric))
            NotAllowed << Row;
    }
    return (AppOptions->WarnForEmptyArtGenericaInVeteranPresc() &&
            StaysForList("Съществуват следните стоки без данни за генерика: \r\n%s\r\nТе няма да участват в "
                         "проверката за позволени генерики за ветерани.",
                         Without)) ||
           StaysForList(
               "Съществуват следните стоки, за чиито генерики не е установено \r\nприсъствие в списъка "
               "с позволени генерики: \r\n%s",
               NotAllowed);
}

bool DoubtsCountOfMonth(const TSale& Sale)
{
    if (!AppOptions->CheckForMoreThan3PrescToVeteran())
        return false;
    const QDate Day = Sale.SaleDate().date();
    const QDate First(Day.year(), Day.month(), 1);
    const QStringList Others = ListCustomerVeteranSales(Sale.Customer.ID(), Sale.ID(), First.startOfDay(),
                                                        First.addMonths(1).addDays(-1).endOfDay());
    return Others.size() > 2 &&
           StaysForList(
               "За този ветеран вече съществуват данни за следните рецепти, \r\nизпълнени в рамките на "
               "месеца: \r\nN.прод.  N.рец.  Дата на рецептата\r\n%s",
               Others);
}

bool IsAboveFundsMaximum(const TDeliverySale& Part, const TArticle& Listed)
{
    return Listed.HasNZOKData() &&
           RoundCurrencyTo2(rmHalfUp, Part.UnitSalePrice()) > RoundCurrencyTo2(rmHalfUp, Listed.MAX_PRICE());
}

bool DoubtsArticles(const TSale& Sale, const QString& MeantFor,
                    const std::function<bool(const TArticle&)>& IsListed)
{
    if (!GeneralOptions->NZOKCheckVeteranArtsInDirectSale() || Sale.SaleDate().date() < QDate(2013, 1, 1))
        return false;
    QStringList Unlisted, TooDear;
    for (const TSaleItem& Line : Sale.Items) {
        TArticle Article; // as the fund's list had the article on that day
        Article.LoadForNHIFDate(Line.Article.ID(), Sale.SaleDate().date());
        if (!IsListed(Article))
            Unlisted << Format("%d\t%s", {Article.ID(), Article.CYR_NAME()});
        for (const TDeliverySale& Part : Line.DeliverySales)
            if (IsAboveFundsMaximum(Part, Article))
                TooDear << Format(
                    "%d\t%s прод.цена: %.2f макс.цена: %.2f",
                    {Article.ID(), Article.CYR_NAME(), Part.UnitSalePrice(), Article.MAX_PRICE()});
    }
    return StaysForList("Следните продукти не са в списъка на лекарствените продукти, \r\nпредназначени за "
                        "лечение на " +
                            MeantFor + ": \r\n%s\r\nРецептата може да бъде сторнирана.",
                        Unlisted) ||
           StaysForList(
               "Следните продукти са с превишена максимална цена според списъка на лекарствените "
               "продукти, \r\nпредназначени за лечение на ветераните от войните: \r\n%s\r\nРецептата "
               "може да бъде сторнирана.",
               TooDear);
}

bool CheckVeteranSale(const TSale& Sale)
{
    const auto IsListed = [](const TArticle& Article) {
        return Article.NZOK_CODE().mid(1, 1).toUpper() == "V" && Article.IS_ACTIVE();
    };
    return !Sale.IsVeteranSale() ||
           !(DoubtsBooklet(Sale) || DoubtsValidity(Sale) || DoubtsGenerics(Sale) ||
             DoubtsCountOfMonth(Sale) || DoubtsArticles(Sale, "ветераните от войните", IsListed));
}
