#pragma once

class TForm;

// What a customer owes and has paid later, for the menu. Each asks for customer and period first, and raises
// EAbort when the user gives that up.
TForm* NewSalePaymentForm();
TForm* NewInvCorPaymentForm();     // for goods given out with a protocol
TForm* NewInvCorPaymentFormNZOK(); // from the fund's store
