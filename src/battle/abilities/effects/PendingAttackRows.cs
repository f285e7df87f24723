/*
 * Registers a factory for each effect type that marks the target of a pending attack. AddTo only
 * stores lambdas, so each mark object is built when its factory is called, and each call gives a
 * new one. The loop variables are fresh in each pass, so every lambda keeps the ability of its own
 * row.
 */
namespace KalnBattle;

internal sealed class PendingAttackRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        // With false, the mark is removed once its source unit is removed or about to die; true
        // would leave those events to the base class.
        registrations.Add(
            EffectType.HeavyRailRifle_PendingTarget, () => new PendingAttackTargetEffect(ActiveAbilityType.HeavyRailRifle, keepOnSourceUnitDeath: false));
        registrations.Add(
            EffectType.BrunhalRocketLauncher_PendingTarget, () => new ScatterMarkEffect(ActiveAbilityType.BrunhalRocketLauncher, survivesAttacker: false));
        // Unlike the launcher's row above, this one passes true for survivesAttacker, so don't
        // fold the two into one loop.
        registrations.Add(EffectType.ValkyrieStrike_PendingTarget, () => new ScatterMarkEffect(ActiveAbilityType.ValkyrieStrike, survivesAttacker: true));
        // These marks end with their attacker. Otherwise they would stay for ever and warn of attacks that never come.
        foreach (var (mark, ability) in ((EffectType, AbilityOrEffect)[])
        [
            (EffectType.SolarAtomizer_PendingTarget, ActiveAbilityType.SolarAtomizer), (EffectType.PoundThemToDust_PendingTarget, ActiveAbilityType.PoundThemToDust),
            (EffectType.NeedsMorePokka_PendingTarget, ActiveAbilityType.NeedsMorePokka), (EffectType.TheLantern_PendingTarget, ActiveAbilityType.TheLantern),
            (EffectType.HereWeCome_PendingTarget, ActiveAbilityType.HereWeCome), (EffectType.TheWailingDoomSweeps_PendingTarget, ActiveAbilityType.TheWailingDoomSweeps),
            (EffectType.TheWailingDoomStrikes_PendingTarget, ActiveAbilityType.TheWailingDoomStrikes), (EffectType.TheWildHost_Tile, TriggeredAbilityType.TheWildHost),
        ])
            registrations.Add(mark, () => new PendingAttackTargetEffect(ability, keepOnSourceUnitDeath: false));
    }
}
