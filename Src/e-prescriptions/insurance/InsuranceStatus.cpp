#include "Src/e-prescriptions/insurance/InsuranceStatus.h"

#include "Library/dialogs/DVDialog.h"
#include "Library/exchange/XMLNodes.h"
#include "Library/exchange/XMLValues.h"
#include "Library/texts/PersonalNumber.h"
#include "Src/core/users/UserRights.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/reports/Reports.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/GatewayCalls.h"

#include <QLineEdit>

namespace {

// The layouts of this request and of its answer have never met the real service.
TXMLDocument BuildInsuranceRequest(const TZdravnoosiguritelenStatusData& Question)
{
    TXMLDocument Request("nra_check");
    TXMLNode& Root = *Request.Root();
    Root.AddChild("version", GeneralOptions->NRAUseNewVerionCheck() ? "2" : "1");
    Root.AddChild("user", GeneralOptions->NRAHltInsCheck51User());
    Root.AddChild("password", GeneralOptions->NRAHltInsCheck51Password().Reveal());
    Root.AddChild("bulstat", GeneralOptions->NRAHltInsCheck51Bulstat());
    Root.AddChild("identifier_kind", IsValidEGN(Question.EGN) ? "0" : "1");
    Root.AddChild("identifier", Question.EGN);
    Root.AddChild("practice_no", Question.PracticeNo);
    return Request;
}

TInsuranceStatus ReadInsuranceStatus(const TXMLNode* Answer)
{
    const auto Text = [&](const QString& Name) { return XMLGetChildText(Name, Answer).trimmed(); };
    if (Text("has_insurance").isEmpty()) {
        const QString Refusal =
            Text("error") + XMLGetChildText("message", XMLFindChildNode("response_info", Answer));
        throw EGateway(Refusal.isEmpty() ? "Отговорът на НАП не може да бъде прочетен. Опитайте отново."
                                         : Refusal);
    }
    TInsuranceStatus Status{.HasInsurance = WSXMLStrToBool(Text("has_insurance").toUpper()),
                            .Name = Text("name"),
                            .StatusMessage = Text("status"),
                            .Message = Text("message"),
                            .StatusCheckDate = Text("check_date"),
                            .CalcDate = Text("calc_date"),
                            .PrintDate = Text("print_date"),
                            .InvalidMonths = {}};
    for (const TXMLNode& Node : Answer->ChildNodes())
        if (Node.Name() == "invalid_month")
            Status.InvalidMonths.append({WholeIn(XMLGetAttributeText("year", &Node)).value_or(0),
                                         WholeIn(XMLGetAttributeText("month", &Node)).value_or(0)});
    return Status;
}

class TNRASettingsDialog : public TDVDialog {
public:
    PARAMETER(QString, User, "Потребител:", GeneralOptions->NRAHltInsCheck51User());
    PARAMETER(QString, Password, "Парола:", GeneralOptions->NRAHltInsCheck51Password().Reveal());
    PARAMETER(QString, Bulstat, "ЕИК / Булстат:", GeneralOptions->NRAHltInsCheck51Bulstat());
    PARAMETER(bool, UsesNewVersion, "Ползвай новата версия на услугата",
              GeneralOptions->NRAUseNewVerionCheck());

    TNRASettingsDialog() : TDVDialog("Достъп до НАП") {}

private:
    void InitForm() override
    {
        TDVDialog::InitForm();
        qobject_cast<QLineEdit*>(Password.Control())->setEchoMode(QLineEdit::Password);
    }
};

} // namespace

TInsuranceStatus CheckNRAHealthInsurance(const TZdravnoosiguritelenStatusData& Question)
{
    const QString Reply = SendTVNConnectNRACheck(BuildInsuranceRequest(Question).ToBytes());
    try {
        return ReadInsuranceStatus(TXMLDocument::FromText(Reply).Root());
    } catch (const EXMLError&) {
        return ReadInsuranceStatus(nullptr);
    }
}

void ShowInsuranceStatusReport(const QString& PersonalNumber)
{
    TZdravnoosiguritelenStatusData Question;
    Question.EGN = PersonalNumber.trimmed();
    PreviewReport(InsuranceStatusReport, Question.EGN.isEmpty() ? nullptr : &Question);
}

void ShowNRAHealthStatusCheckSettings()
{
    if (!HasRight(raSetUpInsuranceCheck))
        throw EError("Нямате право да променяте настройките на проверката на здравноосигурителния статус.");
    TNRASettingsDialog Dialog;
    if (!Dialog.Execute())
        return;
    GeneralOptions->SetNRAHltInsCheck51User(Dialog.User().trimmed());
    GeneralOptions->SetNRAHltInsCheck51Password(TSecret(Dialog.Password));
    GeneralOptions->SetNRAHltInsCheck51Bulstat(Dialog.Bulstat().trimmed());
    GeneralOptions->SetNRAUseNewVerionCheck(Dialog.UsesNewVersion);
    GeneralOptions->Save();
}
