#pragma once

class TArticle;

// Prints a shelf label. A companion program does it where there is one, after the user has looked over the
// texts; otherwise the printer for barcode labels.
void PrintArticleLabel(const TArticle& Article);
