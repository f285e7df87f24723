using KalnCore;

namespace KalnBattle.AI;

/// <summary>Switches the imperative at most once a turn. With a target in reach, the caster switches when it cannot summon more units; without one, it leaves the conqueror imperative.</summary>
public sealed class PraxillaImperativesPlaybook() : Playbook<PraxillaImperativesAbility>(ActiveAbilityType.PraxillaImperatives)
{
    protected override Fix64 GetUseProbability(IEntity unit) => unit.HasUsedAbilityThisTurn(ActiveAbilityType, State) ? Fix64.Zero : Fix64.One;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ShouldSwitch(caster) ? GenerateBucket(casterPosition, caster, 100, minUtility: 1) : new();

    private bool ShouldSwitch(IEntity caster) => GetEligibleTargetsForNormalAttack(caster, caster.GetUnitPosition(State)).Count > 0
        ? Query.GetFreeAdjacentTiles(caster).Count == 0 || Query.ReachedSummonCap(caster, TriggeredAbilityType.ControlEdict)
        : caster.HasEffect(State, EffectType.ConquerorImperative, onlyActive: false);
}
