using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers targets with free tiles for the spawned units, and with more enemies than friends in the area.</summary>
public sealed class EmptyTheNetPlaybook() : Playbook<EmptyTheNetAbility>(ActiveAbilityType.EmptyTheNet)
{
    private static readonly Fix64 _minUtility = 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => Ability.TilesToSpawnOwn().Count(context)
            + DSL.Enemies(DSL.Caster, Ability.DamageTargets()).Count(context) - DSL.Friends(DSL.Caster, Ability.DamageTargets()).Count(context),
        _minUtility);
}
