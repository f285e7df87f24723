/*
 * Registers a factory for each of two revive effect types, which makes a GhostEffect with the
 * matching done type and triggered ability.
 */
namespace KalnBattle;

internal sealed class RevivalRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        registrations.Add(EffectType.TimeFlux_Revive, () => new GhostEffect(EffectType.TimeFlux_Revive_Done, TriggeredAbilityType.TimeFlux));
        registrations.Add(
            EffectType.EchoesFromTheVoid_Revive, () => new GhostEffect(EffectType.EchoesFromTheVoid_Revive_Done, TriggeredAbilityType.EchoesFromTheVoid));
    }
}
