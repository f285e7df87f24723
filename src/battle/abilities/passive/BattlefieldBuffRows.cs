/*
 * Registers one ability class under two types, each with its own effect, so that having one buff
 * does not keep a unit from the other.
 */
namespace KalnBattle;

internal sealed class BattlefieldBuffRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        foreach (var (ability, effect) in new[]
        {
            (TriggeredAbilityType.EnvDefenderHealthBuff, EffectType.EnvDefenderHealthBuff),
            (TriggeredAbilityType.EnvDefenderHealthBuff2, EffectType.EnvDefenderHealthBuff2),
        }) registrations.Add(ability, () => [new EnvDefenderHealthBuffAbility(effect)]);
    }
}
