#include "Src/e-prescriptions/messages/NHISPrescription.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/e-prescriptions/messages/NHISCodes.h"
#include "Src/e-prescriptions/messages/NHISXml.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"

#include <QLocale>

#include <cmath>

namespace {

// A pack that is only sold whole still has tablets, which the fund counts.
double AtomicUnitsIn(const TNHISMedication& Medication, int ArticleID)
{
    TArticle Article;
    Article.LoadForNHIFDate(ArticleID, N18Date());
    const int Factor = std::max(1, Article.AtomicMeasureFactor());
    return Medication.IsQuantityByForm ? double(Factor) / std::max(Factor, Article.QUANTITY_PER_PACK())
                                       : Factor;
}

TNHISMedication ReadMedication(const TNHISNode& Node, const QString& Group, bool IsUntouched)
{
    TNHISMedication Medication;
    Medication.Group = Group;
    Medication.SequenceID = Node.GetValue("sequenceId").left(10);
    Medication.Code = Node.GetValue("medicationCode");
    Medication.NhifCode = TrimTruncate(Node.GetValue("nhifCode"), 5);
    Medication.MKB = TrimTruncate(Node.GetValue("mkb"), 10);
    Medication.Name = Node.GetValue("medicationName");
    if (Medication.Name.isEmpty())
        Medication.Name = TranslateNHISCode(nnMedicines, Medication.Code, 2);
    Medication.Dosage = Node.GetValue("dosageInstruction.text");
    Medication.Days = int(Node.GetQuantity("dosageInstruction.boundsDuration"));
    Medication.Quantity = Node.GetQuantity("quantityValue");
    Medication.Remaining = IsUntouched && !Node.Child("remainingValue") ? Medication.Quantity
                                                                        : Node.GetQuantity("remainingValue");
    Medication.IsQuantityByForm = Node.GetFlag("isQuantityByForm");
    Medication.IsSubstitutionAllowed = Node.GetFlag("isSubstitutionAllowed");
    return Medication;
}

TNHISSubject ReadSubject(const TNHISNode& Node)
{
    const auto Flag = [&](const QString& Name) {
        const QString Path = Node.Child(Name) ? Name : "various." + Name;
        return Node.Child(Path) ? std::optional(Node.GetFlag(Path)) : std::nullopt;
    };
    return {.IdentifierType = Node.GetValue("identifierType").toInt(),
            .Identifier = Node.GetValue("identifier"),
            .FirstName = Node.GetValue("name.given"),
            .MiddleName = Node.GetValue("name.middle"),
            .LastName = Node.GetValue("name.family"),
            .Name = Node.GetPersonName(),
            .Address = Node.GetAddressText(),
            .Gender = Node.GetValue("gender"),
            .BirthDate = Node.GetDateValue("birthDate"),
            .IsPregnant = Flag("isPregnant"),
            .IsBreastFeeding = Flag("isBreastFeeding")};
}

TNHISRequester ReadRequester(const TNHISNode& Node)
{
    return {.UIN = Node.GetValue("pmi"),
            .PracticeNo = Node.GetValue("practiceNumber"),
            .Name = Node.GetPersonName(),
            .Phone = Node.GetValue("phone"),
            .Qualification = Node.GetValue("qualification")};
}

TNHISPrescription ReadPrescription(const TNHISNode& Node)
{
    TNHISPrescription Prescription;
    Prescription.NRN = TrimTruncate(Node.GetValue("nrnPrescription"), 50);
    Prescription.Category = Node.GetValue("category");
    Prescription.Status = Node.GetValue("status").toInt();
    Prescription.AuthoredOn = Node.GetDateValue("authoredOn");
    Prescription.BasedOn = TrimTruncate(Node.GetValue("basedOn"), 20);
    Prescription.ProtocolNo = TrimTruncate(Node.GetValue("protocolNumber"), 100);
    Prescription.ProtocolDate = Node.GetDateValue("protocolDate");
    for (const TNHISNode& Group : Node.Children("group"))
        for (const TNHISNode& Each : Group.Child("sequenceId") ? QList{Group} : Group.Children("medication"))
            Prescription.Medications += ReadMedication(Each, Group.GetValue("groupIdentifier"),
                                                       Prescription.Status == TNHISPrescription::Active);
    return Prescription;
}

// Collects the prescriptions, however deep the answer has wrapped them. The people of each follow behind it.
void CollectPrescriptions(const TNHISNode& Parent, QList<TNHISPrescription>& Found)
{
    const QList<TNHISNode> Children = Parent.Children();
    for (qsizetype At = 0; At < Children.size(); ++At) {
        if (Children[At].Name() != "prescription") {
            CollectPrescriptions(Children[At], Found);
            continue;
        }
        const auto Beside = [&](const QString& Name) {
            const auto Next = std::find_if(Children.begin() + At, Children.end(),
                                           [&](const TNHISNode& Node) { return Node.Name() == Name; });
            return Next == Children.end() ? Parent.Child(Name) : *Next;
        };
        TNHISPrescription Prescription = ReadPrescription(Children[At]);
        Prescription.Subject = ReadSubject(Beside("subject"));
        Prescription.BookletNo = TrimTruncate(Beside("subject").GetValue("prBookNumber"), 20);
        Prescription.Requester = ReadRequester(Beside("requester"));
        if (!Prescription.NRN.isEmpty())
            Found += Prescription;
    }
}

} // namespace

QString TNHISMedication::QuantityText(double Number) const
{
    return QLocale::c().toString(Number, 'f', QLocale::FloatingPointShortest) +
           (IsQuantityByForm ? " бр." : " оп.");
}

int TNHISMedication::ToAtomic(double Number, int GivenArticleID) const
{
    // Rounds down, so that it is never more than prescribed.
    // A third of a pack is written as 0.3333, hence the 0.1.
    return int(std::min(1e9, std::floor(Number * AtomicUnitsIn(*this, GivenArticleID) + 0.1)));
}

double TNHISMedication::FromAtomic(int Atomic, int GivenArticleID) const
{
    return std::round(Atomic / AtomicUnitsIn(*this, GivenArticleID) * 10000) / 10000;
}

QString TNHISPrescription::CategoryName() const
{
    static const QHash<QString, QString> Names{
        {"T1", "бяла"}, {"T2", "НЗОК"}, {"T3", "НЗОК"}, {"T4", "военноинвалид"}, {"T6", "зелена"}};
    return Names.value(Category, Category);
}

QString TNHISPrescription::StatusName() const
{
    static const QHash<int, QString> Names{{Active, "активна"},      {PartlyDispensed, "частично изпълнена"},
                                           {Dispensed, "изпълнена"}, {Refused, "отказана"},
                                           {Cancelled, "анулирана"}, {Expired, "изтекла"}};
    return Names.value(Status, QString("със статус %1").arg(Status));
}

const TNHISMedication* TNHISPrescription::FindMedication(const QString& Group,
                                                         const QString& SequenceID) const
{
    for (const TNHISMedication& Medication : Medications)
        if (Medication.Group == Group && Medication.SequenceID == SequenceID)
            return &Medication;
    return nullptr;
}

void TNHISPrescription::MapMedicationsToArticles()
{
    QStringList Selected;
    for (TNHISMedication& Medication : Medications) {
        const int National = FindArticleIDByNHISCode(Medication.Code);
        const int OfFund = Medication.NhifCode.isEmpty() ? -1 : FindArticleIDByNZOKCode(Medication.NhifCode);
        Medication.ArticleID = National < 0 || (IsOfFund() && OfFund >= 0) ? OfFund : National;

        const QString Codes = Medication.Code + '/' + Medication.NhifCode;
        Medication.IsSelected = IsOpen() && Medication.Remaining > 0 && !Selected.contains(Codes);
        if (Medication.IsSelected)
            Selected += Codes;
    }
}

QList<TNHISPrescription> ReadNHISPrescriptions(const TNHISXml& Answer)
{
    QList<TNHISPrescription> Found;
    CollectPrescriptions(Answer.GetContents(), Found);
    const QString Xml = Answer.ToText();
    for (TNHISPrescription& Prescription : Found) {
        Prescription.Xml = Xml;
        Prescription.MapMedicationsToArticles();
    }
    return Found;
}

TNHISPrescription ReadNHISPrescription(const QString& Xml, const QString& NRN)
{
    for (const TNHISPrescription& Prescription : ReadNHISPrescriptions(TNHISXml::LoadFromString(Xml)))
        if (Prescription.NRN == NRN)
            return Prescription;
    throw EError("В отговора на НЗИС няма е-рецепта с НРН " + NRN + ".");
}

int FindArticleIDByNHISCode(const QString& Code)
{
    const QVariant ID = GetQueryValue(R"(SELECT FIRST 1 I.ID
                                         FROM ARTICLE_IAL_INFO I
                                         WHERE I.NSCRLP_CODE = :CODE AND I.NSCRLP_CODE <> ''
                                         ORDER BY (SELECT SUM(L.QUANTITY_LEFT)
                                                   FROM DELIVERY_ITEM L
                                                   WHERE L.ARTICLEID = I.ID) DESC NULLS LAST, I.ID)",
                                      {{"CODE", TrimTruncate(Code, 50)}});
    return ID.isNull() ? -1 : ID.toInt();
}
