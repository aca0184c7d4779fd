#include "Src/customers/record/Customer.h"
#include "Src/e-prescriptions/dispensing/People.h"
#include "Src/e-prescriptions/dispensing/Pharmacist.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/hub/EPrescription.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/e-prescriptions/messages/NHISCodes.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QLineEdit>

class HealthSystem : public TOpenPharmacyTest {
protected:
    HealthSystem() { ConnectEPrescriptions(); }

    static QList<TNHISPrescription> Read(const QString& Contents)
    {
        return ReadNHISPrescriptions(TNHISXml::LoadFromString(
            "<message xmlns='https://www.his.bg'><contents>" + Contents + "</contents></message>"));
    }

    static TNHISPrescription Of(const TNHISSubject& Subject)
    {
        TNHISPrescription Prescription;
        Prescription.Subject = Subject;
        return Prescription;
    }

    TTestGateway Gateway;
};

TEST_F(HealthSystem, PrescriptionsSideBySideKeepTheirOwnPeopleAndOfRepeatedPartsTheFirstThatIsLeft)
{
    const auto Group = [](const QString& ID, const QString& Remaining) {
        return QString(
                   "<group><groupIdentifier value='%1'/><sequenceId value='1'/><medicationCode value='10201'/>"
                   "<quantityValue value='1'/><remainingValue value='%2'/></group>")
            .arg(ID, Remaining);
    };
    const QList<TNHISPrescription> Found =
        Read("<prescription><nrnPrescription value='A'/><status value='2'/><authoredOn value='soon'/>" +
             Group("A", "-3") + Group("B", "0.3333") + Group("C", "1") + R"(</prescription>
             <subject><name><given value='Анна'/><middle value=''/><family value='Илиева'/></name>
                      <various><isPregnant value='true'/><isBreastFeeding value='false'/></various></subject>
             <prescription><nrnPrescription value='B'/><status value='1'/>
                 <group><medication><nhifCode value='CF101'/><quantityValue value='45'/><isQuantityByForm value='true'/>
                        </medication></group></prescription>
             <subject><isBreastFeeding value='true'/></subject>)");
    ASSERT_EQ(Found.size(), 2);
    EXPECT_EQ(Found[0].Subject.Name, "Анна Илиева");
    EXPECT_TRUE(Found[0].Subject.IsPregnant == true && Found[0].Subject.IsBreastFeeding == false &&
                Found[1].Subject.IsBreastFeeding == true && !Found[1].Subject.IsPregnant);
    EXPECT_TRUE(Found[0].AuthoredOn.isNull());

    const QList<TNHISMedication>& Parts = Found[0].Medications;
    EXPECT_TRUE(!Parts[0].IsSelected && Parts[1].IsSelected && !Parts[2].IsSelected);
    const int Article = FindArticleIDByNZOKCode("CF101");
    EXPECT_EQ(Parts[1].ToAtomic(Parts[1].Remaining, Parts[1].ArticleID), 10);
    const TNHISMedication& ByForm = Found[1].Medications[0];
    EXPECT_EQ(ByForm.ArticleID, Article);
    EXPECT_EQ(ByForm.ToAtomic(ByForm.Remaining, Article), 45);
}

TEST_F(HealthSystem, AForeignerIsFoundByHisNumberThenByHisNamesAndNobodyByNothing)
{
    TNHISSubject Subject;
    Subject.IdentifierType = 3;
    Subject.Identifier = "DE-1";
    Subject.FirstName = "Jürgen";
    Subject.LastName = "Roth";
    Subject.Name = "Jürgen Roth";
    Subject.Gender = "1";
    const int ID = FindOrCreatePatientFromNHIS(Of(Subject));
    TCustomer Him;
    ASSERT_TRUE(Him.Load(ID));
    EXPECT_EQ(Him.Name() + Him.PatientEGN() + Him.PersonalIDNo() + QString::number(Him.Sex()),
              "Jurgen Roth0000000000DE-10");

    Subject.Identifier = "DE-2";
    const int Namesake = FindOrCreatePatientFromNHIS(Of(Subject));
    EXPECT_NE(Namesake, ID);
    Change("UPDATE PATIENT_EU_INFO SET PERSONAL_ID_NO = NULL WHERE ID = :ID", {{"ID", Namesake}});
    EXPECT_EQ(FindOrCreatePatientFromNHIS(Of(Subject)), Namesake) << "his number becomes known";
    Subject.Identifier = "DE-3";
    EXPECT_NE(FindOrCreatePatientFromNHIS(Of(Subject)), Namesake);
    TEPatient FromHub;
    FromHub.EGN = ForeignPatientEGN;
    FromHub.PersonalIDNo = "DE-1";
    EXPECT_EQ(FindOrCreatePatientFromHub(FromHub), ID);
    Subject.LastName = "Weiss";
    EXPECT_NE(FindOrCreatePatientFromNHIS(Of(Subject)), ID);
    EXPECT_EQ(FindOrCreatePatientFromNHIS(Of({})), -1);

    FromHub = {};
    FromHub.AlternativeNo = "1000000001";
    FromHub.FirstName = "Ана";
    FromHub.IsPregnant = true;
    ASSERT_TRUE(Him.Load(FindOrCreatePatientFromHub(FromHub)));
    EXPECT_TRUE(Him.PatientEGN() == "1000000001" && Him.MaternityType() == pmtPregnant && !Him.HasEUData());
    FromHub.IsPregnant = false;
    FromHub.IsBreastFeeding = true;
    ASSERT_TRUE(Him.Load(FindOrCreatePatientFromHub(FromHub)));
    EXPECT_EQ(Him.MaternityType(), pmtSucklingMother) << "what the doctor says now reaches a known card";
    for (const auto& [Told, Kept] : {std::pair(std::optional<bool>(), pmtSucklingMother), {false, pmtNone}}) {
        FromHub.IsBreastFeeding = Told;
        ASSERT_TRUE(Him.Load(FindOrCreatePatientFromHub(FromHub)));
        EXPECT_EQ(Him.MaternityType(), Kept);
    }
}

TEST_F(HealthSystem, ADoctorHasARecordForEachPractice)
{
    EXPECT_EQ(FindOrCreateDoctorFromHub({" 0100010001 ", "2201111001", "Друго име", "", ""}), 1);
    const TEDoctor Elsewhere{"0100010001", "2201111999", QString(300, u'я'), "", "x"};
    const int ID = FindOrCreateDoctorFromHub(Elsewhere);
    EXPECT_GT(ID, 1);
    EXPECT_EQ(FindOrCreateDoctorFromHub(Elsewhere), ID);
    EXPECT_EQ(FindOrCreateDoctorFromHub({}), -1);
}

TEST_F(HealthSystem, TheLogHasTheMessagesAndNotTheSignaturesPassword)
{
    General.SetNhifServicesNonsense(TSecret("pin-4711"));
    EXPECT_EQ(SearchNHISPrescriptions(1, THealthSystem::SampleEGN, "1").size(), 2);
    EXPECT_EQ(There("SELECT LIST(EVENT_ID) FROM NHIS_LOG WHERE EVENT_XML CONTAINING '5504129518'").toString(),
              "3,4");
    EXPECT_EQ(There("SELECT COUNT(*) FROM NHIS_LOG WHERE EVENT_XML CONTAINING 'pin-4711'"), 0);
}

TEST_F(HealthSystem, ANomenclatureIsReplacedOnlyByAWholeOne)
{
    EXPECT_EQ(TranslateNHISCode(nnSpecialties, "1008", 3), "1008");
    for (const auto Fault : {TSimulatedGateway::EFault::Cut, TSimulatedGateway::EFault::Empty,
                             TSimulatedGateway::EFault::NoXML}) {
        Gateway.Fault = Fault;
        EXPECT_THROW(DownloadNHISNomenclature(nnSpecialties, "1"), EError);
        EXPECT_EQ(TranslateNHISCode(nnSpecialties, "1043", 3), "1");
    }
    Gateway.Fault = TSimulatedGateway::EFault::None;
    EXPECT_EQ(DownloadNHISNomenclature(nnSpecialties, "1"), 2);
    EXPECT_EQ(TranslateNHISCode(nnSpecialties, "1008", 3), "3");
    EXPECT_EQ(There("SELECT COUNT(*) FROM NHIS_CL006"), 2);
}

TEST_F(HealthSystem, APharmacistIsAskedForHisChamberOnce)
{
    Change("DELETE FROM NHIS_PHARMACIST");
    Answers.Click("acCancel");
    EXPECT_THROW(EnsureNHISPharmacistData(), EAbort);
    Answers.Do([](TForm& Dialog) {
        EnterText(Find<QLineEdit>(Dialog, "ChamberNo"), "17");
        Find<TAction>(Dialog, "acConfirm")->Execute();
    });
    EnsureNHISPharmacistData();
    EXPECT_EQ(EnsureNHISPharmacistData("0300010011").ChamberNo, "17");

    Change("UPDATE APP_USER SET USER_UIN = NULL");
    Answers.Do([](TForm& Dialog) {
        EXPECT_EQ(Find<QLineEdit>(Dialog, "UIN")->text(), "") << "the number above may be a colleague's";
        EnterText(Find<QLineEdit>(Dialog, "UIN"), "0300010022");
        EnterText(Find<QLineEdit>(Dialog, "ChamberNo"), "17");
        Find<TAction>(Dialog, "acConfirm")->Execute();
    });
    EnsureNHISPharmacistData();
    EXPECT_EQ(EnsureNHISPharmacistData().UIN, "0300010022");
}

TEST_F(HealthSystem, WhatWasGivenIsWrittenIntoTheHubsMessageUnlessTheUserStops)
{
    const QString Received = R"({"Own": "ü", "HubName": "first",
                                 "PrescriptionRows": [{"NhifCode": "CF101", "Quantity": 2}]})";
    const int Article = FindArticleIDByNZOKCode("CF101");
    const auto Giving = [&](const QString& Code, int Prescribed) {
        return THubDispensing{
            {{Article, Code, Prescribed, 30}}, QDate(2026, 3, 4).startOfDay(), "03", "Мария"};
    };
    QString Data = Received;
    for (const THubDispensing& Differing : {Giving("CF102", 60), Giving("CF101", 30)}) {
        Answers.CloseWith(mrCancel);
        EXPECT_FALSE(UpdateEPrescriptionRawData(Data, Differing));
        EXPECT_EQ(Data, Received);
    }
    ASSERT_TRUE(UpdateEPrescriptionRawData(Data, Giving("CF101", 60)));
    const QJsonDocument Written = QJsonDocument::fromJson(Data.toUtf8());
    EXPECT_EQ(Written["PrescriptionRows"][0]["DispensionQuantity"].toInt(), 30);
    EXPECT_EQ(Written["DispensingDate"].toString() + Written["Pharmacist"]["Uin"].toString() +
                  Written["Pharmacy"]["Number"].toString() + Written["HubName"].toString() +
                  Written["Own"].toString(),
              "2026-03-04T00:00:00032203000001firstü");
    EXPECT_REFUSAL(TEPrescription::FromRawData(Received.left(40)), "Данните от хъба не са е-рецепта");
}
