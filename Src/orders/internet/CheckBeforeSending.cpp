#include "Src/orders/internet/CheckBeforeSending.h"

#include "Src/core/Messages.h"

#include <QHash>

namespace {

using TCondition = std::function<bool(const TOrderLine& Line)>;

bool HasLine(const TInternetOrder& Order, const TCondition& Is)
{
    return std::ranges::any_of(Order.Orders, [&](const auto& Lines) {
        for (const TOrderLine& Line : *Lines)
            if (Is(Line))
                return true;
        return false;
    });
}

void DropLines(TInternetOrder& Order, const TCondition& Is)
{
    for (const auto& Lines : Order.Orders)
        Lines->Drop(Is);
}

bool HasNoCode(const TOrderLine& Line)
{
    return Line.Offer.Code.isEmpty();
}

bool HasDifferentFundCodes(const TOrderLine& Line)
{
    return !HasNoCode(Line) && Line.Article.ID > 0 && Line.HasOtherFundCode();
}

// Fund codes that stand on several lines. Lines without one don't count.
QStringList RepeatedFundCodes(const TOrderLines& Lines)
{
    QStringList Repeated;
    QHash<QString, int> Counts;
    for (const TOrderLine& Line : Lines)
        if (const QString& Code = Line.Article.NZOKCode; !Code.isEmpty() && ++Counts[Code] == 2)
            Repeated += Code;
    return Repeated;
}

// Drops lines whose fund code is repeated within one order. The same code may stand in another one.
bool MayDropRepeated(TInternetOrder& Order)
{
    QStringList All;
    for (const auto& Lines : Order.Orders)
        All += RepeatedFundCodes(*Lines);
    All.removeDuplicates();
    if (All.isEmpty())
        return true;
    if (!ConfirmWithCare("Имате няколко позиции с еднакъв НЗОК код: " + All.join(',') +
                         "\r\nКОИТО ЩЕ БЪДАТ ИЗТРИТИ!\r\nСигурни ли сте, че искате да продължите?"))
        return false;
    for (const auto& Lines : Order.Orders) {
        const QStringList Repeated = RepeatedFundCodes(*Lines);
        Lines->Drop([&](const TOrderLine& Line) { return Repeated.contains(Line.Article.NZOKCode); });
    }
    return true;
}

bool MaySendAgain(TInternetOrder& Order, const std::vector<TEarlierLine>& Today, bool MayTakeOff)
{
    constexpr int Most = 17;
    QHash<QString, int> Ordered;
    QHash<QString, QStringList> Suppliers;
    for (const TEarlierLine& Earlier : Today) {
        Ordered[Earlier.Code] += Earlier.Ordered;
        if (QStringList& Names = Suppliers[Earlier.Code];
            !Earlier.Supplier.isEmpty() && !Names.contains(Earlier.Supplier))
            Names += Earlier.Supplier;
    }
    const auto WasOrdered = [&](const TOrderLine& Line) {
        return !HasNoCode(Line) && Ordered.contains(Line.Offer.Code);
    };
    QStringList Goods;
    for (const auto& Lines : Order.Orders)
        for (const TOrderLine& Line : *Lines)
            if (WasOrdered(Line))
                Goods += QStringList{Line.Offer.Code + "  " + Line.Offer.Name + " - " +
                                         QString::number(Ordered[Line.Offer.Code]),
                                     Suppliers[Line.Offer.Code].join(", ")}
                             .join(Suppliers[Line.Offer.Code].isEmpty() ? "" : " - ");
    if (Goods.isEmpty())
        return true;
    if (Goods.size() > Most + 1)
        Goods = Goods.first(Most) << "...";
    if (ShowWarning("Днес вече е правена заявка за следните стоки:\r\n\r\n" + Goods.join("\r\n") +
                        "\r\n\r\nЖелаете ли да ги заявите отново?",
                    mbYes | mbNo) == mrYes)
        return true;
    if (MayTakeOff && ConfirmWithCare("Желаете ли вече заявените стоки да бъдат изтрити?"))
        DropLines(Order, WasOrdered);
    return false;
}

bool AskFormNumber(TInternetOrder& Order, const QString& SupplierName)
{
    QString Number = Order.SpecialFormNo;
    if (!InputQueryDlg(
            "Номер на специален формуляр",
            "В списъка на заявените стоки съществуват такива определени от " + SupplierName +
                " като опиати. Моля въведете номер на специален формуляр за поръчка на наркотични вещества:",
            Number))
        return false;
    if (Number.trimmed().isEmpty())
        throw EError(
            "Не можете да поръчате опиати без да сте въвели номер на специален формуляр за поръчка на "
            "наркотични вещества!");
    Order.SpecialFormNo = Number.trimmed();
    return true;
}

} // namespace

bool CheckBeforeSending(TInternetOrder& Order, const std::vector<TEarlierLine>& Today,
                        const TSendingChecks& Checks, const QString& SupplierName)
{
    const bool HasDifferent = Checks.ComparesFundCodes && HasLine(Order, HasDifferentFundCodes);

    if (Checks.ChecksDuplicates && Order.Params.Store == dkNZOK && !MayDropRepeated(Order))
        return false;
    if (HasDifferent) {
        if (!ConfirmWithCare(
                "Имате позиции с вероятно грешен код на съответствие!\r\n"
                "Различават се НЗОК кодовете в номенклатурата на аптеката и \r\nноменклатурата на " +
                SupplierName +
                ".\r\n\r\nТОВА МОЖЕ ДА ДОВЕДЕ ДО ПОРЪЧКА НА ГРЕШНИ СТОКИ!\r\n\r\n"
                "Изберете \"НЕ\" за да въведете код на съответствие за тези стоки или \r\n"
                "да махнете отметката \"Провери по НЗОК код\"." +
                (Checks.DropsDifferent ? "\r\nВ противен случай тези стоки ЩЕ БЪДАТ ИЗТРИТИ от заявката!"
                                       : "") +
                "\r\n\r\nСигурни ли сте, че желаете да продължите?"))
            return false;
        if (Checks.DropsDifferent)
            DropLines(Order, HasDifferentFundCodes);
    }
    if (HasLine(Order, HasNoCode)) {
        if (!ConfirmWithCare(
                "Имате позиции без код на съответствие!\r\nОтбелязани са с ????? в колоната \"Код на доставчика\"\r\n"
                "Те ЩЕ БЪДАТ ИЗТРИТИ от заявката!\r\n\r\nСигурни ли сте, че желаете да продължите?"))
            return false;
        DropLines(Order, HasNoCode);
    }
    if (!MaySendAgain(Order, Today, Checks.MayTakeOffToday))
        return false;
    if (!HasLine(Order, [](const TOrderLine&) { return true; }))
        throw EError("В заявката не останаха стоки за изпращане.");
    const bool HasOpiates = HasLine(Order, [](const TOrderLine& Line) { return Line.Offer.IsOpiate; });
    return !HasOpiates || Order.IsProforma || AskFormNumber(Order, SupplierName);
}
