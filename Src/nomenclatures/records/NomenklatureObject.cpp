#include "Src/nomenclatures/records/NomenklatureObject.h"

#include "Library/exchange/SizedPacking.h"
#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/Messages.h"

#include <QFile>
#include <QMetaProperty>

void TNomenklatureObject::SetModified(bool Modified)
{
    TPublishedObject::SetModified(Modified);
    FCentralChange = Modified;
}

bool TNomenklatureObject::Load(int ID)
{
    const auto Row = OpenQuery(
        QString("SELECT T.*, T.RDB$RECORD_VERSION ROW_VERSION FROM %1 T WHERE ID = :ID").arg(Table().Name()),
        {{"ID", ID}});
    if (Row->IsEmpty())
        return false;
    LoadFromDataSet(*Row);
    return true;
}

void TNomenklatureObject::LoadFromDataSet(const TDataSet& Row)
{
    Table().LoadFromDataSet(*this, Row);
    SetModified(false);
}

void TNomenklatureObject::Clear()
{
    const std::unique_ptr<QObject> Empty(metaObject()->newInstance());
    Check(Empty != nullptr, QString("%1 has no invokable constructor").arg(metaObject()->className()));
    Assign(static_cast<TNomenklatureObject&>(*Empty));
}

void TNomenklatureObject::Assign(const TNomenklatureObject& Other)
{
    Check(Other.metaObject() == metaObject(), "A record takes the values of its own class only");
    for (int At = QObject::staticMetaObject.propertyCount(); At < metaObject()->propertyCount(); ++At)
        if (const QMetaProperty Property = metaObject()->property(At); Property.isWritable())
            Property.write(this, Property.read(&Other));
    RememberLike(*this, Other);
    TPublishedObject::SetModified(Other.IsModified());
    FCentralChange = Other.FCentralChange;
}

void TNomenklatureObject::Save(bool AskUser)
{
    if (!LeavesToServer(AskUser))
        StoreUnder();
}

bool TNomenklatureObject::LeavesToServer(bool AskUser)
{
    if (!IsCentralChange() || CentralRecord().NomenclatureID == 0 ||
        !SendUpdateRequest(IsNew() ? uaAdd : uaEdit, AskUser))
        return false;
    if (!IsNew())
        ChangeDatabase({lkArticles}, [this] { StoreOwnDecisions(); });
    return true;
}

void TNomenklatureObject::StoreUnder(const std::vector<TLock>& Locks)
{
    ChangeDatabase(Locks, [this] { Store(); });
    SetModified(false);
}

void TNomenklatureObject::Store()
{
    Table().Store(*this);
}

void TNomenklatureObject::Delete()
{
    if (CentralRecord().NomenclatureID > 0 && SendUpdateRequest(uaDelete))
        return;
    ChangeDatabase({lkArticles}, [this] { Remove(); });
}

void TNomenklatureObject::Remove()
{
    Table().Delete(ID());
}

int TNomenklatureObject::TextLength(const QString& Property) const
{
    return Table().TextLength(Property);
}

bool TNomenklatureObject::NameExists() const
{
    return QueryHasRows(
        QString("SELECT ID FROM %1 WHERE UPPER(NAME) = UPPER(:NAME) AND ID <> :ID").arg(Table().Name()),
        {{"NAME", DisplayName()}, {"ID", ID()}});
}

void TNomenklatureObject::WriteToStream(TDVWriter& Writer) const
{
    Table().WriteToStream(*this, Writer);
}

void TNomenklatureObject::ReadFromStream(TDVReader& Reader)
{
    Table().ReadFromStream(*this, Reader);
    SetModified(false);
}

void TNomenklatureObject::SaveToPackedStream(QIODevice& Stream) const
{
    QBuffer Plain;
    Plain.open(QIODevice::ReadWrite);
    TDVBinWriter Writer(&Plain);
    WriteToStream(Writer);
    Plain.seek(0);
    CompressStreamSized(Plain, Stream);
}

void TNomenklatureObject::LoadFromPackedStream(QIODevice& Stream)
{
    QBuffer Plain;
    Plain.open(QIODevice::ReadWrite);
    DecompressStreamSized(Stream, Plain);
    Plain.seek(0);
    TDVBinReader Reader(&Plain);
    ReadFromStream(Reader);
}

void TNomenklatureObject::LoadFromFile(const QString& FileName)
{
    QFile File(FileName);
    if (!File.open(QIODevice::ReadOnly))
        throw EError(QString("Файлът „%1“ не може да бъде прочетен.").arg(FileName));
    LoadFromPackedStream(File);
}

QString TNomenklatureObject::Refuse(const QString& Property, const QString& Message)
{
    ShowError(Message);
    return Property;
}

bool IsSameName(const QString& A, const QString& B)
{
    return !A.isEmpty() && A.compare(B, Qt::CaseInsensitive) == 0;
}
