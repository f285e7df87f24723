using KalnCore;

namespace KalnBattle.AI;

/// <summary>Where there is room for its catch, and more enemies than friends.</summary>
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
