/*
 * Registers one effect class under two effect types, whose factories differ only in the flag that
 * selects priority and targets.
 */
namespace KalnBattle;

internal sealed class HitEffectRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        registrations.Add(EffectType.DefenderOfTheCommonWeal_ExtraHits, () => new DefenderOfTheCommonWeal_ExtraHitsEffect(isDrone: false));
        registrations.Add(EffectType.DefenderOfTheCommonWeal_ExtraHitsDrone, () => new DefenderOfTheCommonWeal_ExtraHitsEffect(isDrone: true));
    }
}
