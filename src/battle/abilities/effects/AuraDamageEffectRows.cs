/*
 * Registers one effect class under two effect types; the factories differ only in the isDrone
 * argument, and each call creates a new instance.
 */
namespace KalnBattle;

internal sealed class AuraDamageEffectRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        registrations.Add(EffectType.DefenderOfTheCommonWeal_ExtraDmg, () => new DefenderOfTheCommonWeal_ExtraDmgEffect(isDrone: false));
        registrations.Add(EffectType.DefenderOfTheCommonWeal_ExtraDmgDrone, () => new DefenderOfTheCommonWeal_ExtraDmgEffect(isDrone: true));
    }
}
