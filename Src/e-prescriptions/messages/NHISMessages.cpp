#include "Src/e-prescriptions/messages/NHISMessages.h"

#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QUuid>

namespace {

void AddPerformer(TXMLNode& Contents, const TNHISPharmacist& Pharmacist)
{
    AddNHISElement(Contents, "performer",
                   {{"pmi", Pharmacist.UIN},
                    {"name", Pharmacist.Name},
                    {"chamberNumber", Pharmacist.ChamberNo},
                    {"pharmacyNumber", GeneralOptions->PHARMACY_NO()}});
}

TNHISValues PersonValues(int IdentifierType, const QString& Identifier)
{
    return {{"identifierType", QString::number(IdentifierType)}, {"identifier", Identifier}};
}

} // namespace

TNHISXml BuildNHISSearch(int IdentifierType, const QString& Identifier, const QString& SenderID)
{
    TNHISXml Message("P003", SenderID);
    AddNHISValues(Message.Contents(), IdentifierType == SearchByNRN
                                          ? TNHISValues{{"nrnPrescription", Identifier}}
                                          : PersonValues(IdentifierType, Identifier));
    return Message;
}

TNHISXml BuildNHISDispensationXml(const QString& NRN, const QList<TDispensedItem>& Items,
                                  const TNHISPharmacist& Pharmacist,
                                  const std::optional<TNHISReceiver>& Receiver, const QString& Lrn)
{
    TNHISXml Message("P005", Pharmacist.UIN);
    TXMLNode& Dispense =
        AddNHISElement(Message.Contents(), "dispense",
                       {{"lrn", Lrn.isEmpty() ? QUuid::createUuid().toString(QUuid::WithoutBraces) : Lrn},
                        {"nrnPrescription", NRN},
                        {"dispensationDate", N18Date().toString(Qt::ISODate)}});
    for (const TDispensedItem& Item : Items) {
        TXMLNode& Medication =
            AddNHISElement(Dispense, "medication",
                           {{"groupIdentifier", Item.Group},
                            {"sequenceId", Item.SequenceID},
                            {"medicationCode", Item.Code},
                            {"nhifCode", Item.NhifCode},
                            {"quantityValue", QString::number(Item.Quantity, 'g', 12)},
                            {"isQuantityByForm", Item.IsQuantityByForm ? "true" : "false"}});
        if (!Item.SubstitutionType.isEmpty())
            AddNHISElement(Medication, "substitution",
                           {{"type", Item.SubstitutionType}, {"reason", Item.SubstitutionReason}});
    }
    if (Receiver)
        AddNHISElement(AddNHISElement(Message.Contents(), "receiver",
                                      PersonValues(Receiver->IdentifierType, Receiver->Identifier)),
                       "name", {{"given", Receiver->FirstName}, {"family", Receiver->LastName}});
    AddPerformer(Message.Contents(), Pharmacist);
    return Message;
}

QList<TDispensedItem> ReadDispensedItems(const TNHISXml& Dispensation)
{
    QList<TDispensedItem> Items;
    for (const TNHISNode& Node : Dispensation.GetContents().Child("dispense").Children("medication"))
        Items.append({.Group = Node.GetValue("groupIdentifier"),
                      .SequenceID = Node.GetValue("sequenceId"),
                      .Code = Node.GetValue("medicationCode"),
                      .NhifCode = Node.GetValue("nhifCode"),
                      .Quantity = Node.GetQuantity("quantityValue"),
                      .IsQuantityByForm = Node.GetFlag("isQuantityByForm"),
                      .SubstitutionType = Node.GetValue("substitution.type"),
                      .SubstitutionReason = Node.GetValue("substitution.reason")});
    return Items;
}

QString ReadDispensationLrn(const TNHISXml& Dispensation)
{
    return Dispensation.GetContents().Child("dispense").GetValue("lrn");
}

QString ReadDispensationNRN(const TNHISXml& Answer)
{
    return Answer.IsRefusal() ? QString() : TrimTruncate(Answer.GetContents().GetValue("nrnDispense"), 50);
}

TNHISXml BuildNHISAnnulment(const QString& PrescriptionNRN, const QString& DispensationNRN,
                            const QString& Reason, const TNHISPharmacist& Pharmacist)
{
    TNHISXml Message("P011", Pharmacist.UIN);
    AddNHISValues(
        Message.Contents(),
        {{"nrnPrescription", PrescriptionNRN}, {"nrnDispense", DispensationNRN}, {"cancelReason", Reason}});
    AddPerformer(Message.Contents(), Pharmacist);
    return Message;
}

TNHISXml BuildNHISBookletRequest(int IdentifierType, const QString& Identifier, const QString& SenderID)
{
    TNHISXml Message("PB003", SenderID);
    AddNHISValues(Message.Contents(), PersonValues(IdentifierType, Identifier));
    return Message;
}

QList<TCertifiedDiagnosis> ReadBookletDiagnoses(const TNHISXml& Answer)
{
    QList<TCertifiedDiagnosis> Diagnoses;
    for (const TNHISNode& Booklet : Answer.GetContents().Children("booklet"))
        for (const TNHISNode& Node : Booklet.Children("diagnosis"))
            Diagnoses.append({Node.GetValue("mkb"), Node.GetValue("validFrom"),
                              Node.Child("validTo") ? Node.GetValue("validTo") : "-",
                              Booklet.GetValue("prBookNumber")});
    return Diagnoses;
}

TNHISXml BuildNHISNomenclatureRequest(const QString& Name, const QString& SenderID)
{
    TNHISXml Message("C001", SenderID);
    AddNHISValues(Message.Contents(), {{"nomenclatureId", Name}});
    return Message;
}

QList<TNHISCode> ReadNHISNomenclature(const TNHISXml& Answer)
{
    QList<TNHISCode> Codes;
    for (const TNHISNode& Node : Answer.GetContents().Child("nomenclature").Children("entry"))
        if (const QString Key = Node.GetValue("key"); !Key.isEmpty())
            Codes.append({Key, Node.GetValue("description"), Node.GetValue("descriptionEn"),
                          Node.GetValue("nhifCode")});
    return Codes;
}

QString AnswerTypeOf(const QString& MessageType)
{
    return MessageType.chopped(3) + QString::number(MessageType.right(3).toInt() + 1).rightJustified(3, '0');
}
