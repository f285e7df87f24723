/*
 * Registers a factory for each armour variant of the aura: one for exactly one covering aura, the
 * other for two or more.
 */
namespace KalnBattle;

internal sealed class AuraRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        registrations.Add(EffectType.ContagionsOfOshpel_ArmorReduction1, () => new ContagionsOfOshpel_ArmorReduction_Effect(Const.armorReduction, 1, 1));
        registrations.Add(
            EffectType.ContagionsOfOshpel_ArmorReduction2, () => new ContagionsOfOshpel_ArmorReduction_Effect(Const.armorReduction2, 2, int.MaxValue));
    }
}
