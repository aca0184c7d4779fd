// The requests for changes that a pharmacy of a chain sends to the central server instead of writing its own
// master data. They wait in NOM_UPDATE_REQUEST until the chain's own exchange has sent them.

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/records/NomenklatureObject.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QBuffer>

namespace {

const TEnvVar<bool> AllowDuplicateNameByEnvironment{"AllowToDublicateNomenklatureObjectByName", false};

QString ConfirmationText(TUpdateAction Action, const QString& Kind, const QString& Name)
{
    const char* const Words[] = {"добавяне", "редакция", "изтриване"};
    return QString("Сигурни ли сте, че желаете да изпратите заявка до централния сървър за промяна по "
                   "номенклатурите?\rАко потвърдите ще бъде изпратена заявка за %1 на %2: \r\r%3\r\r"
                   "В противен случай вашите промени ще бъдат отказани!")
        .arg(Words[Action - uaAdd], Kind, Name);
}

// Refuses a second record with the same name, or asks the user where the pharmacy allows it.
bool AllowsDuplicate(const QString& Warning)
{
    if (AllowDuplicateNameByEnvironment())
        return Confirm(Warning + "\r\rСигурни ли сте, че желаете да продължите?");
    ShowError(Warning);
    return false;
}

} // namespace

bool TNomenklatureObject::AreNamePropertiesIdentical(const TNomenklatureObject& Other) const
{
    return IsSameName(DisplayName(), Other.DisplayName());
}

bool TNomenklatureObject::IsRequested(const TCentralRecord& Central) const
{
    const auto Waiting = OpenQuery(R"(
        SELECT NOM_OBJECT_DATA
        FROM NOM_UPDATE_REQUEST
        WHERE NOMENCLATURE_ID = :ID AND UPDATE_ACTION = 1 AND IS_SEND = 'F'
        ORDER BY ID)",
                                   {{"ID", Central.NomenclatureID}});
    const std::unique_ptr<QObject> Object(metaObject()->newInstance());
    auto& Requested = static_cast<TNomenklatureObject&>(*Object);
    for (; !Waiting->IsEof(); Waiting->Next()) {
        QByteArray Packed = Waiting->Field(0).AsBytes();
        QBuffer Stream(&Packed);
        Stream.open(QIODevice::ReadOnly);
        Requested.LoadFromPackedStream(Stream);
        if (AreNamePropertiesIdentical(Requested))
            return true;
    }
    return false;
}

bool TNomenklatureObject::MayBeAdded(const TCentralRecord& Central) const
{
    return (!IsRequested(Central) || AllowsDuplicate(Central.AlreadyRequested)) &&
           (!NameExists() || AllowsDuplicate(Central.AlreadyThere));
}

QString TNomenklatureObject::WhyNotRequested() const
{
    const TCentralRecord Central = CentralRecord();
    return IsRequested(Central) ? Central.AlreadyRequested : NameExists() ? Central.AlreadyThere : QString();
}

bool TNomenklatureObject::SendUpdateRequest(TUpdateAction Action, bool AskUser) const
{
    if (!IsVirelanMode())
        return false;
    const TCentralRecord Central = CentralRecord();
    Check(Central.NomenclatureID > 0, QString("Unknown Nom object class %1!").arg(metaObject()->className()));
    if (AskUser && !Confirm(ConfirmationText(Action, Central.Kind, DisplayName())))
        return true;
    if (Action == uaAdd && !MayBeAdded(Central))
        return true;
    QString Explanation;
    if (AskUser)
        InputQueryDlg("Промяна по номенклатурите", "Моля, напишете обяснение за промяната по номенклатурите!",
                      Explanation);
    QBuffer Packed;
    Packed.open(QIODevice::WriteOnly);
    SaveToPackedStream(Packed);
    ChangeDatabase({lkChangeRequests}, [&] {
        ExecSQL(R"(
            INSERT INTO NOM_UPDATE_REQUEST (ID, USER_ID, NOMENCLATURE_ID, UPDATE_ACTION, DATE_CREATED,
                DESCRIPTION, NOM_OBJECT_DATA, IS_SEND)
            VALUES (GEN_ID(NOM_UPDATE_REQUEST_ID, 1), :USER_ID, :NOMENCLATURE_ID, :UPDATE_ACTION,
                CURRENT_TIMESTAMP, :DESCRIPTION, :NOM_OBJECT_DATA, 'F'))",
                {{"USER_ID", GetCurrentUserID()},
                 {"NOMENCLATURE_ID", Central.NomenclatureID},
                 {"UPDATE_ACTION", Action},
                 {"DESCRIPTION", (AppOptions->LastLoginName() + ": " + Explanation).left(200)},
                 {"NOM_OBJECT_DATA", Packed.data()}});
    });
    return true;
}
