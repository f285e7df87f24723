/*
 * Puts the target and its adjacent friends into a single strike, so all of them take the same
 * damage formula and profile, with Chain used if no profile is configured.
 */
namespace KalnBattle;

/// <summary>Hits the target and its friends next to it.</summary>
public sealed class ReapingScytheAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public TargetsSelector GetDamageTargetsSelector() => DSL.Target + DSL.AdjacentFriends(DSL.Target, unique: true);
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        Strike(GetDamageTargetsSelector(), GetDamage(abilityState, isPrediction: false), profile: GetDamageProfileOrDefault(DamageProfileType.Chain)),
        entities);
}
