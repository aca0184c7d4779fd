#include "Src/deliveries/central-data/CentralFile.h"

#include <QDate>
#include <QRegularExpression>

namespace {

// Finds the number in [sfno]0000000123[-sfno], where sfno is the tag.
QString TextBetween(const QString& Name, const QString& Tag)
{
    const qsizetype From = Name.indexOf('[' + Tag + ']'), To = Name.indexOf("[-" + Tag + ']');
    return From < 0 || To < From ? QString() : Name.mid(From, To - From).mid(Tag.size() + 2);
}

} // namespace

TCentralFile DescribeCentralFile(const QString& Name)
{
    const struct {
        const char* Marker;
        TDeliveryKind Kind;
        const char* KindName;
        bool HasSpecialForm = false;
    } Kinds[] = {{"_S(", dkFreeSale, "своб. продажба"},
                 {"_K(", dkNZOK, "НЗОК"},
                 {"_A(", dkFreeSale, "своб.прод.-опиати", true},
                 {"_B(", dkNZOK, "НЗОК-опиати", true},
                 {"_C(", dkConsignment, "консигнация"}};
    static const QRegularExpression Number(R"(^[^()]*\((\d{1,18})\))");

    TCentralFile File;
    File.Name = Name;
    if (const auto Found = Number.match(Name); Found.hasMatch())
        File.InvoiceNo = QString::number(Found.captured(1).toLongLong()).rightJustified(10, '0');
    for (const auto& Each : Kinds) {
        if (!Name.contains(Each.Marker, Qt::CaseInsensitive))
            continue;
        File.Kind = Each.Kind;
        File.KindName = Each.KindName;
        File.SpecialFormNo = Each.HasSpecialForm ? TextBetween(Name, "sfno").right(10) : QString();
        File.SpecialFormDate = File.SpecialFormNo.isEmpty()
                                   ? QDate()
                                   : QDate::fromString(TextBetween(Name, "sfdate"), "ddMMyyyy");
    }
    return File;
}
