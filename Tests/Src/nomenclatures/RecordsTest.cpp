#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/doctors/Doctor.h"
#include "Src/nomenclatures/groups/ArticleGroup.h"
#include "Src/nomenclatures/groups/MeasureName.h"
#include "Src/nomenclatures/groups/Shelf.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nomenclatures/lookups/SmallNomenclatures.h"
#include "Src/nomenclatures/suppliers/SespaSupplierInfo.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Src/nomenclatures/suppliers/SuppliersNomDetailForm.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"

using Records = TOpenPharmacyTest;

namespace {

class ChainRecords : public TOpenPharmacyTest {
protected:
    ChainRecords() { General.WorkingMode.SetUseVirelan(true); }

    // The user confirms that the change is sent to the chain's server, and enters this reason.
    void ExpectRequest(const QString& Why)
    {
        Answers.Click("Yes");
        Answers.Do([Why](TForm& Form) {
            Find<QLineEdit>(Form, "edValue")->setText(Why);
            Form.findChild<TAction*>("acConfirm")->Execute();
        });
    }
};

} // namespace

TEST_F(ChainRecords, AreRequestedOfTheCentralServer)
{
    const int Before = RowsOf("SUPPLIER");
    TSupplier Supplier;
    Supplier.SetName("Аптечен склад О'Нийл");
    Supplier.SetSticker("ON");
    Supplier.SetSupplierOverrate(3);
    ExpectRequest(QString("й").repeated(250));
    Supplier.Save();
    EXPECT_EQ(RowsOf("SUPPLIER"), Before);
    const auto Request = OpenQuery("SELECT * FROM NOM_UPDATE_REQUEST");
    ASSERT_EQ(Request->RowCount(), 1);
    EXPECT_EQ((*Request)["NOMENCLATURE_ID"].AsInteger(), 3);
    EXPECT_EQ((*Request)["UPDATE_ACTION"].AsInteger(), uaAdd);
    EXPECT_EQ((*Request)["DESCRIPTION"].AsString(), "Мария Петрова: " + QString("й").repeated(185));
    QByteArray Packed = (*Request)["NOM_OBJECT_DATA"].AsBytes();
    QBuffer Stream(&Packed);
    Stream.open(QIODevice::ReadOnly);
    TSupplier Sent;
    Sent.LoadFromPackedStream(Stream);
    EXPECT_EQ(Sent.Name(), Supplier.Name());

    TSupplier Same;
    Same.SetName("Друг");
    Same.SetSticker("on");
    Answers.Click("Yes");
    Answers.Click("OK");
    Same.Save();
    EXPECT_TRUE(Answers.Seen().last().startsWith("Вече е създадена заявка"))
        << qPrintable(Answers.Seen().last());
    EXPECT_EQ(RowsOf("NOM_UPDATE_REQUEST"), 1);
}

TEST_F(ChainRecords, KeepWhatIsThePharmacysOwn)
{
    TArticleGroup Group;
    ASSERT_TRUE(Group.Load(1));
    Group.SetMAX_OVERRATE(Currency(44));
    Group.Save();
    EXPECT_EQ(GetQueryValue("SELECT MAX_OVERRATE FROM ARTICLE_GROUP WHERE ID = 1").toDouble(), 44);
    Group.SetNAME("Ново име");
    Answers.Click("No", "заявка до централния сървър");
    Group.Save();
    EXPECT_NE(GetArticleGroupName(1), "Ново име");
    ExpectRequest("");
    Group.Delete();
    EXPECT_EQ(GetQueryValue("SELECT UPDATE_ACTION FROM NOM_UPDATE_REQUEST").toInt(), uaDelete);
    EXPECT_NE(GetArticleGroupName(1), "");
    Group.Save(false); // an import saves without asking
    EXPECT_EQ(RowsOf("NOM_UPDATE_REQUEST"), 2);

    TSupplier Supplier;
    ASSERT_TRUE(Supplier.Load(2));
    Supplier.SetName("Ново име");
    Supplier.SetSespaLicence("Л-7");
    ExpectRequest("");
    Supplier.Save();
    ASSERT_TRUE(Supplier.Load(2));
    EXPECT_NE(Supplier.Name(), "Ново име");
    EXPECT_EQ(Supplier.SespaLicence(), "Л-7");
}

TEST_F(Records, OfSuppliersKeepTheirStickersApart)
{
    const struct {
        const char *Sticker, *Name, *VatID, *Answer, *Faulty;
    } Cases[] = {{"Q", "Нов", "BG1", "OK", "Sticker"},
                 {"SA", "Нов", "BG1", "OK", "Sticker"},
                 {"QA", "", "BG1", "OK", "Name"},
                 {"QA", "Нов", "", "Yes", "VatID"},
                 {"QA", "Нов", "", "No", ""}};
    TSupplier Supplier;
    for (const auto& Case : Cases) {
        Supplier.SetSticker(Case.Sticker);
        Supplier.SetName(Case.Name);
        Supplier.SetVatID(Case.VatID);
        Answers.Click(Case.Answer);
        EXPECT_EQ(Supplier.Validate(), Case.Faulty);
    }
    Supplier.SetSespaLicence("Л-7");
    Supplier.Save();
    EXPECT_EQ(FindSupplierByText("QA")->SespaLicence(), "Л-7");
    EXPECT_EQ(FindSupplierByText(QString::number(Supplier.ID()))->Name(), "Нов");
    for (const char* Text : {"A1", "ABC", "", "77777"})
        EXPECT_FALSE(FindSupplierByText(Text)) << Text;

    Supplier.Delete();
    EXPECT_FALSE(FindSupplierByText("QA"));
    ASSERT_TRUE(Supplier.Load(2));
    EXPECT_REFUSAL(Supplier.Delete(), "Този доставчик е служебен и не може") << "has deliveries";

    TSupplier Typed;
    TSuppliersNomDetailForm Form(Typed);
    Form.show();
    EnterText(Find<QWidget>(Form, "edSticker"), "q7");
    EXPECT_EQ(Find<QLineEdit>(Form, "edSticker")->text(), "Q7");
    const QScopedValueRollback<std::function<void(TSespaSupplierInfo&)>> Agency(
        SearchSespaWholesaler, [](TSespaSupplierInfo& Info) { Info.SetEIK("999900155"); });
    Answers.Do([](TForm& Dialog) {
        Dialog.findChild<TAction*>("acSearchSupplierNomenclatureInfo")->Execute();
        Dialog.findChild<TAction*>("acConfirm")->Execute();
    });
    Form.acSespa->Execute();
    EXPECT_EQ(Find<QLineEdit>(Form, "edBulstat")->text(), "999900155") << "as the agency knows him";

    TSupplier Reserved;
    Reserved.SetID(-100);
    Reserved.SetName("НЗОК АВТ. ТРАНСФЕР НА КОДОВЕ");
    Reserved.Insert(true, true);
    EXPECT_TRUE(Reserved.Load(-100));
}

TEST_F(Records, LeaveNothingBehind)
{
    TShelf Shelf;
    ASSERT_TRUE(Shelf.Load(2));
    const int OnIt = GetQueryValue("SELECT COUNT(*) FROM ARTICLE WHERE SHELF_ID = 2").toInt();
    const int OnCommon = GetQueryValue("SELECT COUNT(*) FROM ARTICLE WHERE SHELF_ID = 1").toInt();
    ASSERT_GT(OnIt, 0);
    Shelf.Delete();
    EXPECT_EQ(GetQueryValue("SELECT COUNT(*) FROM ARTICLE WHERE SHELF_ID = 1").toInt(), OnCommon + OnIt);

    TMeasureName Measure;
    Measure.SetNAME("табл.");
    EXPECT_TRUE(Measure.NameExists()) << "a short name of another one";
    ASSERT_TRUE(Measure.Load(2));
    EXPECT_FALSE(Measure.NameExists());
    EXPECT_REFUSAL(Measure.Delete(), "Има стоки с тази мярка");
}

TEST_F(Records, OfDoctorsAreFoundByTheirNumbers)
{
    TDoctor Doctor;
    bool Cancelled = false;
    EXPECT_TRUE(Doctor.FindByUINOrEGN("0100010004", Cancelled));
    EXPECT_EQ(Doctor.SpecialtyVis(), "Кардиология");
    EXPECT_FALSE(Doctor.FindByUINOrEGN("0000000001", Cancelled));
    EXPECT_FALSE(Cancelled);

    Doctor.SetID(-1); // the same doctor at a second practice
    Answers.Click("OK");
    EXPECT_EQ(Doctor.Validate(), "UIN");
    Doctor.SetPracticeNo("2203121999");
    EXPECT_EQ(Doctor.Validate(), "");
    Doctor.Save();
    Answers.CloseWith(mrCancel);
    EXPECT_FALSE(Doctor.FindByUINOrEGN("0100010004", Cancelled));
    EXPECT_TRUE(Cancelled);

    int ID = 0;
    QString Name;
    EXPECT_TRUE(FindDoctorByText("0100010001", ID, Name));
    EXPECT_EQ(ID, 1);
    EXPECT_TRUE(FindDoctorByText(Name.toUpper(), ID, Name));
    EXPECT_TRUE(FindDoctorByText("2", ID, Name));
    EXPECT_EQ(ID, 2);
    EXPECT_FALSE(FindDoctorByText("123456789012", ID, Name));
    EXPECT_FALSE(FindDoctorByText(QString(200, QChar(0x0416)), ID, Name)); // as if it was pasted
}

TEST_F(Records, EditedAsACopyPutBackNothingThatOthersHaveChanged)
{
    TDoctor Doctor, Copy;
    Doctor.SetName("Д-р Нов");
    Doctor.Save();
    const QString Him = QString(" WHERE ID = %1").arg(Doctor.ID());
    Change("UPDATE DOCTOR SET TEL = '02 999'" + Him);
    Copy.Assign(Doctor);
    Copy.SetAddress("Варна");
    Copy.Save();
    EXPECT_EQ(There("SELECT TEL || ADDRESS FROM DOCTOR" + Him), "02 999Варна");

    Change("DELETE FROM DOCTOR" + Him);
    TDoctor Late;
    Late.Assign(Copy);
    EXPECT_REFUSAL(Late.Save(), "Записът междувременно е изтрит от друга");
}

TEST_F(Records, GiveSingleValues)
{
    EXPECT_EQ(GetAtomicMeasureFactor(1), 20);
    EXPECT_EQ(GetAtomicMeasureName(1), "Таблетка");

    Change("UPDATE SUPPLIER SET BULSTAT = :OWN WHERE ID = 4", {{"OWN", General.BULSTAT()}});
    EXPECT_TRUE(IsSupplierOwnCompany(4));
    EXPECT_FALSE(IsSupplierOwnCompany(3));

    TCodedName Country;
    EXPECT_TRUE(FindISOCountry(" bg ", Country));
    EXPECT_TRUE(FindISOCountry(QString::number(Country.ID), Country));
    EXPECT_FALSE(FindISOCountry("  ", Country));
    EXPECT_FALSE(DoctorSpecialtyExists("abc"));
}
