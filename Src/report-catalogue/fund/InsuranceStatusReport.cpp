#include "Library/dialogs/DVDialog.h"
#include "Library/texts/PersonalNumber.h"
#include "Platform/data/MemTable.h"
#include "Platform/forms/FormPart.h"
#include "Src/customers/Customers.h"
#include "Src/customers/record/Customer.h"
#include "Src/e-prescriptions/insurance/InsuranceStatus.h"
#include "Src/nomenclatures/doctors/Doctor.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

class TZdravnoosiguritelenStatusDialog : public TDVDialog {
public:
    PARAMETER(QString, edEgn, "Пациент ЕГН:");
    PARAMETER(QString, edUIN, "Практ. Но:", GeneralOptions->PHARMACY_NO());

    TZdravnoosiguritelenStatusDialog() : TDVDialog(InsuranceStatusReport) {}

private:
    TLayoutRows Rows() const override
    {
        auto& Dialog = const_cast<TZdravnoosiguritelenStatusDialog&>(*this);
        return {WithLookup(edEgn, "acSelectPatient", [&Dialog] { Dialog.SelectPatient(); }),
                WithLookup(edUIN, "acSelectPractice", [&Dialog] { Dialog.SelectPractice(); })};
    }

    static TLayoutRow WithLookup(const TDVCustomParam& Param, const QString& Name,
                                 const std::function<void()>& Select)
    {
        auto* Action = new TAction(Name, "Избор F1", "F1", Select, Param.Control());
        Action->setShortcutContext(Qt::WidgetShortcut);
        Param.Control()->addAction(Action);
        return {Param.Label, Param.Control(), SideButton(Action)};
    }

    void SelectPatient()
    {
        TCustomer Patient;
        if (int ID = -1; SelectClientByEGN(ID, true) && Patient.Load(ID))
            edEgn.Show(Patient.PatientEGN());
    }

    void SelectPractice()
    {
        TDoctor Doctor;
        if (const auto Picked = SelectDoctor(); Picked && Doctor.Load(Picked->ID))
            edUIN.Show(Doctor.PracticeNo());
    }

    // The newer service needs no practice.
    void CheckForm() override
    {
        const QString EGN = edEgn.Entered().trimmed();
        if (EGN.isEmpty() || (edUIN.Entered().trimmed().isEmpty() && !GeneralOptions->NRAUseNewVerionCheck()))
            throw EError("Попълнете всички полета!");
        if (EGN.size() != 10 || !IsValidEGN(EGN)) {
            edEgn.Control()->setFocus();
            throw EError("Невалидно ЕГН! Проверете десетте цифри.");
        }
    }
};

struct TZdravnoosiguritelenStatusTempData : TDVReportTempData {
    TZdravnoosiguritelenStatusData Question;
    TInsuranceStatus Status;

    void Create() override
    {
        if (const auto* Given = dynamic_cast<const TZdravnoosiguritelenStatusData*>(Context)) {
            Question.EGN = Given->EGN;
            Question.PracticeNo = Given->PracticeNo;
        } else {
            TZdravnoosiguritelenStatusDialog Dialog;
            Ask(Dialog);
            Question.EGN = Dialog.edEgn().trimmed();
            Question.PracticeNo = Dialog.edUIN().trimmed().toUpper();
        }
        Status = CheckNRAHealthInsurance(Question);
    }
};

QString InvalidMonthText(const TInsuranceStatus::TMonth& Month)
{
    static const QStringList Names{"ЯНУАРИ", "ФЕВРУАРИ", "МАРТ",      "АПРИЛ",    "МАЙ",     "ЮНИ",
                                   "ЮЛИ",    "АВГУСТ",   "СЕПТЕМВРИ", "ОКТОМВРИ", "НОЕМВРИ", "ДЕКЕМВРИ"};
    return Names.value(Month.Month - 1) + '/' + QString::number(Month.Year);
}

class TZdravnoosiguritelenStatusReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        const auto& P = Parameters<TZdravnoosiguritelenStatusTempData>();
        const TInsuranceStatus& Status = P.Status;
        const QList<TInsuranceStatus::TMonth>& Months = Status.InvalidMonths;

        FYears.Open();
        QStringList OfYear;
        for (qsizetype At = 0; At < Months.size(); ++At) {
            OfYear += QString::number(Months[At].Month);
            if (At + 1 == Months.size() || Months[At + 1].Year != Months[At].Year)
                FYears.AppendRow({Months[At].Year, std::exchange(OfYear, {}).join(", ")});
        }
        Report.AddPipeline("DBZdravnoosiguritelenStatus", FYears);

        QString Message = Status.StatusMessage;
        if (Message.isEmpty() && !Months.isEmpty())
            Message =
                Status.HasInsurance ? "ЛИЦЕТО Е С НЕПРЕКЪСНАТИ ЗДРАВНООСИГУРИТЕЛНИ ПРАВА" : Status.Message;
        AddValues(
            {{"StatusCheckDate", Status.StatusCheckDate},
             {"EGN", P.Question.EGN},
             {"NAME", Status.Name},
             {"PrintDate", Status.PrintDate},
             {"StatusMessage", Message},
             {"HasInsurance", Status.HasInsurance ? "1" : "0"},
             {"ShowTable", Months.isEmpty() ? "0" : "1"},
             {"CalcDate", Status.CalcDate},
             {"InvalidMonthsStartPeriod", Months.isEmpty() ? QString() : InvalidMonthText(Months.front())},
             {"InvalidMonthsEndPeriod", Months.isEmpty() ? QString() : InvalidMonthText(Months.back())}});
    }

    TMemTable FYears{{{"YEAR", TFieldType::Integer}, {"MONTH", TFieldType::String, 48}}};
};

} // namespace

void RegisterInsuranceStatusReport()
{
    RegisterReportDataClass<TZdravnoosiguritelenStatusReportData, TZdravnoosiguritelenStatusTempData>(
        InsuranceStatusReport);
}
