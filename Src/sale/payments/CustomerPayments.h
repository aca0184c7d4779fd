#pragma once

class TForm;

// Windows for what customers owe and pay later. Each asks for customer and period first, and raises EAbort
// when the user gives that up.
TForm* NewSalePaymentForm();
TForm* NewInvCorPaymentForm();     // for goods given out with a protocol
TForm* NewInvCorPaymentFormNZOK(); // for goods from the fund's store
