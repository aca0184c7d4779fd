#include "Src/e-prescriptions/windows/PrescriptionPreview.h"

#include "Src/e-prescriptions/dispensing/DispenseRecords.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/e-prescriptions/messages/NHISCodes.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QTextEdit>

namespace {

// All that the page says passes through these two functions, so nothing of it is read as HTML.
QString PreviewRow(const QString& Label, const QString& Text)
{
    return Text.isEmpty() ? QString()
                          : "<tr><td width='150' style='color: gray'>" + Label.toHtmlEscaped() + "</td><td>" +
                                Text.toHtmlEscaped() + "</td></tr>";
}

QString PreviewSection(const QString& Title, const QStringList& Rows)
{
    return "<h3>" + Title.toHtmlEscaped() + "</h3><table cellpadding='1'>" + Rows.join("") + "</table>";
}

QString PreviewPage(const TNHISPrescription& Prescription)
{
    const TNHISSubject& Patient = Prescription.Subject;
    const TNHISRequester& Doctor = Prescription.Requester;
    QString Page =
        PreviewSection("Е-рецепта " + Prescription.NRN,
                       {PreviewRow("Дата", Prescription.AuthoredOn.toString("dd.MM.yyyy")),
                        PreviewRow("Вид", Prescription.CategoryName()),
                        PreviewRow("Състояние", Prescription.StatusName()),
                        PreviewRow("Протокол", Prescription.ProtocolNo)}) +
        PreviewSection(
            Patient.Name,
            {PreviewRow(TranslateNHISCode(nnIdentifierTypes, QString::number(Patient.IdentifierType), 2),
                        Patient.Identifier),
             PreviewRow("Дата на раждане", Patient.BirthDate.toString("dd.MM.yyyy")),
             PreviewRow("Адрес", Patient.Address), PreviewRow("Рец. книжка", Prescription.BookletNo),
             PreviewRow("Бременна", Patient.IsPregnant == true ? "да" : ""),
             PreviewRow("Кърмачка", Patient.IsBreastFeeding == true ? "да" : "")}) +
        PreviewSection("Лекар: " + Doctor.Name,
                       {PreviewRow("УИН", Doctor.UIN), PreviewRow("Практика", Doctor.PracticeNo),
                        PreviewRow("Специалност", TranslateNHISCode(nnSpecialties, Doctor.Qualification, 2)),
                        PreviewRow("Телефон", Doctor.Phone)});
    for (const TNHISMedication& Each : Prescription.Medications)
        Page += PreviewSection(
            "Rp. " + Each.SequenceID + ". " + Each.Name,
            {PreviewRow("Количество",
                        Each.QuantityText(Each.Quantity) + ", остават " + Each.QuantityText(Each.Remaining)),
             PreviewRow("Прием", Each.Dosage),
             PreviewRow("Дни", Each.Days > 0 ? QString::number(Each.Days) : ""),
             PreviewRow("Отрязък", Each.Group), PreviewRow("Код", Each.Code),
             PreviewRow("НЗОК код", Each.NhifCode), PreviewRow("МКБ", Each.MKB),
             PreviewRow("Замяна", Each.IsSubstitutionAllowed ? "разрешена" : "не е разрешена")});
    return Page;
}

class TNHISPreviewForm : public TTVNForm {
    CONTROL(QTextEdit, memPreview);
    ACTION(acClose, "&Затвори", "Esc");

public:
    TNHISPreviewForm(const QString& Caption, const QString& Page) : TTVNForm(Caption)
    {
        setObjectName("NHISPreviewForm");
        memPreview->setReadOnly(true);
        memPreview->setHtml(Page);
        Lay({{memPreview}, {acClose}});
        resize(fontMetrics().horizontalAdvance('0') * 90, fontMetrics().height() * 38);
    }

private:
    void acCloseExecute() { CloseWith(mrCancel); }
};

} // namespace

void ShowNHISPrescriptionPreview(const TNHISPrescription& Prescription, int SaleID)
{
    QString Caption = "Е-рецепта (НЗИС)";
    if (const TSaleNRNs NRNs = GetSaleNHISNrns(SaleID); !NRNs.Dispensation.isEmpty())
        Caption += " - НРН предписване: " + NRNs.Prescription + ", НРН отпускане: " + NRNs.Dispensation;
    LogNHISEvent("preview", Prescription.Xml);
    TNHISPreviewForm(Caption, PreviewPage(Prescription)).ShowModal();
}

void ShowNHISMessageDetails(const QString& Xml)
{
    TNHISPreviewForm Details("Детайли по съобщение към НЗИС",
                             "<pre style='white-space: pre-wrap'>" +
                                 QString(Xml).replace("><", ">\n<").toHtmlEscaped() + "</pre>");
    Details.setObjectName("NHISMessageDetailsForm");
    Details.setWindowState(Qt::WindowMaximized);
    Details.ShowModal();
}
