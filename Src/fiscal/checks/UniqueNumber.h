#pragma once

class TN18Document;

// Stamps a document that is begun with its unique sale number, the device, the workstation and the time;
// after CheckN18DeviceBeforeSale. A credit note takes the number of the sale that it corrects. Shows what is
// wrong and answers false; outside N-18 mode true at once.
bool AssignN18DocumentUNP(TN18Document& Document, int UserID, int CorrectedSaleID = -1);
