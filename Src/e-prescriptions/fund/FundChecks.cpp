#include "Src/e-prescriptions/fund/FundChecks.h"

#include "Library/dialogs/DVDialog.h"
#include "Library/texts/PersonalNumber.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/e-prescriptions/dispensing/Pharmacist.h"
#include "Src/e-prescriptions/fund/LumethToolsExchange.h"
#include "Src/e-prescriptions/fund/PatientMKBsForm.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/SettingsPages.h"

#include <QGuiApplication>

namespace {

const QString PrescriberFailure = "Грешка при проверката за валидност на доктора: ";
const QString DiagnosesFailure = "Грешка при проверката на диагнозите на пациента: ";
const QString CheckingPrescriber = "Проверка на лекаря в НЗОК...";

// An action that asks the tool server while the user goes on working. Pressed meanwhile, it gives up.
class TLumethToolsGUI : public TAction {
public:
    TLumethToolsGUI(const QString& Name, const QString& Caption, const QString& Hint, QObject* Owner)
        : TAction(
              Name, Caption, "", [this] { FExchange ? Rest() : OnStart(); }, Owner),
          FCaption(Caption),
          FHint(Hint)
    {
        Rest();
    }
    ~TLumethToolsGUI() override { delete FExchange; }

    std::function<void()> OnStart;

    void Run(const std::shared_ptr<TLumethToolsRequest>& Request, const std::function<void()>& Answered)
    {
        setText("Прекъсни");
        setToolTip("Отказване: натиснете, за да не чакате повече отговора на НЗОК.");
        FExchange = new TLumethToolsExchange(*Request, [this, Request, Answered] {
            Rest();
            Guarded(Answered);
        });
    }

private:
    void Rest()
    {
        if (FExchange) {
            FExchange->GiveUp();
            std::exchange(FExchange, nullptr)->deleteLater();
        }
        setText(FCaption);
        setToolTip(FHint);
    }

    const QString FCaption, FHint;
    TLumethToolsExchange* FExchange = nullptr;
};

// Why the fund doesn't accept the prescriber; empty when it does.
QString PrescriberFault(const TLumethToolsValidateDoctorRequest& Request)
{
    if (Request.HasError())
        return PrescriberFailure + Request.ErrorMessage;
    if (!Request.AccessGranted)
        return PrescriberFailure + "НЗОК не дава на този подпис достъп до данните за лекарите.";
    if (Request.IsValid)
        return {};
    const TPrescriber& Asked = Request.Prescriber;
    return Format("Според НЗОК лекарят с УИН %s, практика %s и специалност %s не е валиден към %s г.",
                  {Asked.UIN, Asked.PracticeNo, Asked.Specialty, Asked.Date.toString("dd.MM.yyyy")});
}

void TellOfPrescriber(const TLumethToolsValidateDoctorRequest& Request)
{
    if (const QString Fault = PrescriberFault(Request); Fault.isEmpty())
        ShowInfo("Лекарят е валиден според НЗОК.");
    else
        ShowError(Fault);
}

class TBookletQueryDialog : public TDVDialog {
public:
    PARAMETER(int, IdentifierType, "Вид идентификатор:", 1,
              FillKeyedListsFromQuery("SELECT CAST(KEY_DATA AS INTEGER) ID, DATA2 FROM NHIS_CL004 ORDER BY 1",
                                      "ID", "DATA2"));
    PARAMETER(QString, Identifier, "Идентификатор:");

    TBookletQueryDialog() : TDVDialog("Електронна рецептурна книжка") {}
};

// Asks for the diagnoses in a patient's booklet. With Ctrl
// and Shift held, the user may first change whose they are.
void AskBooklet(const TPatientToCheck& Patient, const QString& Name)
{
    TBookletQueryDialog Query;
    Query.IdentifierType = Patient.IsInsuredAbroad ? 5 : IsValidEGN(Patient.Identifier) ? 1 : 2;
    Query.Identifier = Patient.Identifier;
    if (QGuiApplication::keyboardModifiers().testFlags(Qt::ControlModifier | Qt::ShiftModifier) &&
        !Query.Execute())
        throw EAbort();
    ShowNHISBookletDiagnoses(Query.IdentifierType, Query.Identifier,
                             Query.Identifier() == Patient.Identifier ? Name : Query.Identifier());
}

class TPrescriberTestDialog : public TDVDialog {
public:
    PARAMETER(QString, UIN, "УИН:");
    PARAMETER(QString, PracticeNo, "Практика:");
    PARAMETER(QString, Specialty, "Специалност:", "00");
    PARAMETER(QDate, Date, "Към дата:", N18Date());

    TPrescriberTestDialog() : TDVDialog("Тест проверка за валиден лекар") {}
};

// As long as this lives, requests are signed as the settings window says, though it isn't confirmed yet.
class TEnteredSignature {
public:
    explicit TEnteredSignature(const TSettingsPages& Pages)
    {
        for (const char* Name : {"NhifServicesAuthType", "NhifServicesPath", "NhifServicesNonsense"}) {
            FStored.append({Name, GeneralOptions->property(Name)});
            GeneralOptions->setProperty(Name, Pages.Entered(Name));
        }
    }
    ~TEnteredSignature()
    {
        for (const auto& [Name, Value] : FStored)
            GeneralOptions->setProperty(Name, Value);
    }

private:
    QList<std::pair<const char*, QVariant>> FStored;
};

} // namespace

TAction* NewPrescriberCheck(QObject* Owner, const std::function<std::optional<TPrescriber>()>& Ask)
{
    auto* Check = new TLumethToolsGUI("acCheckPrescriber", "Лекар", "Проверка на лекаря в НЗОК", Owner);
    Check->OnStart = [=] {
        if (const std::optional<TPrescriber> Prescriber = Ask()) {
            const auto Request = std::make_shared<TLumethToolsValidateDoctorRequest>(*Prescriber);
            Check->Run(Request, [Request] { TellOfPrescriber(*Request); });
        }
    };
    return Check;
}

TAction* NewDiagnosesCheck(QObject* Owner, const std::function<std::optional<TPatientToCheck>()>& Ask,
                           const std::function<void()>& Answered)
{
    using TRequest = TLumethToolsPatientDiagnosesRequest;
    auto* Check =
        new TLumethToolsGUI("acCheckDiagnoses", "Диагнози", "Проверка на диагнозите на пациента", Owner);
    Check->OnStart = [=] {
        const std::optional<TPatientToCheck> Patient = Ask();
        if (!Patient)
            return;
        const QString Name = Patient->Name.isEmpty() ? Patient->Identifier : Patient->Name;
        const std::function<void()> Then = Answered ? Answered : [] {};
        if (GeneralOptions->NHIFUseEPKDiagnosesCheck()) {
            AskBooklet(*Patient, Name);
            return Then();
        }
        const auto Request =
            std::make_shared<TRequest>(Patient->IsInsuredAbroad          ? TRequest::EUCard
                                       : IsValidEGN(Patient->Identifier) ? TRequest::EGN
                                                                         : TRequest::ForeignersNumber,
                                       Patient->Identifier, Patient->Date);
        Check->Run(Request, [=] {
            if (Request->HasError())
                ShowError(DiagnosesFailure + Request->ErrorMessage);
            else
                ShowPatientMKBs(Name, Request->Diagnoses);
            Then();
        });
    };
    return Check;
}

bool ConfirmPrescriber(const TPrescriber& Prescriber)
{
    TLumethToolsValidateDoctorRequest Request(Prescriber);
    RunLumethToolsRequest(CheckingPrescriber, Request);
    const QString Fault = PrescriberFault(Request);
    return Fault.isEmpty() ||
           !ConfirmStaying(Fault + "\r\n\r\nЖелаете ли да останете в рецептата и да коригирате данните?");
}

void ShowNHISBookletDiagnoses(int IdentifierType, const QString& Identifier, const QString& PatientName)
{
    const QString SenderID = EnsureNHISPharmacistData().UIN;
    try {
        ShowPatientMKBs(PatientName, GetNHISBookletDiagnoses(IdentifierType, Identifier, SenderID));
    } catch (const EError& Error) {
        ShowError(DiagnosesFailure + Error.Message());
    }
}

void TestPrescriberCheck(TSettingsPages& Pages)
{
    TPrescriberTestDialog Dialog;
    if (!Dialog.Execute())
        return;
    TLumethToolsValidateDoctorRequest Request({Dialog.UIN, Dialog.PracticeNo, Dialog.Specialty, Dialog.Date});
    const TEnteredSignature Signature(Pages);
    RunLumethToolsRequest(CheckingPrescriber, Request);
    TellOfPrescriber(Request);
}
