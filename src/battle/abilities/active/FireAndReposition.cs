/*
 * Chains a normal attack, a movement reset and a damage reducing effect on the caster that lasts
 * one round.
 */
namespace KalnBattle;

/// <summary>A regular attack, after which the caster may move again.</summary>
public sealed class FireAndRepositionAbility() : AActiveAbility(TargetingOptions.BremNormalAttackOptions, AbilityAttackType.Others)
{
    public override IAbilityTrigger EndsTurn() => DSL.False;

    /// <summary>
    /// The attack has to skip its end of turn flag, or the movement given back after it could not
    /// be spent this turn.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = true })
        + DSL.ResetMovement(DSL.Owner)
        + DSL.AddEffect(EffectType.FireAndReposition_ReduceDmg, AbilityStateReference, DSL.Caster, DSL.TurnsFromRounds(1)),
        entities);
}
