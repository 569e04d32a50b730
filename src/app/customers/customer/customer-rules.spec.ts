import { emptyCustomer, newOwner, ownerChanges } from './customer-rules';

describe('the record of a new customer', () => {
  it('has a phone of digits only, the language of the shop and a temporary code', () => {
    const customer = { ...emptyCustomer, nameLast: ' Diaz ', ownerPhone: '+1 555-014-2231' };
    expect(newOwner(customer, 'ES', 1234567890123)).toMatchObject({
      nameLast: 'Diaz',
      phone: '15550142231',
      language: 'ES',
      code: '<ps>0123',
    });
  });

  it('says so when there is no phone', () => {
    expect(newOwner(emptyCustomer, 'EN', 0).phone).toBeNull();
  });
});

it('an emptied phone takes none from a stored customer', () => {
  expect(ownerChanges({ ownerPhone: '', email: '' })).toEqual({ email: '' });
});
