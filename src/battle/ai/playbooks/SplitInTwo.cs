using KalnCore;

namespace KalnBattle.AI;

/// <summary>Splits the caster when it has at most 60 percent of its health and a free adjacent tile.</summary>
public sealed class SplitInTwoPlaybook() : Playbook<SplitInTwoAbility>(ActiveAbilityType.SplitInTwo)
{
    private static readonly Fix64 _maxHealth = (Fix64)6 / 10;

    public override bool ShouldEvaluate(IEntity unit) => unit.GetComponent<HealthComponent>().RemainingPercentage() <= _maxHealth;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        Ability.FreeAdjacentTiles().SelectTiles(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile)).Count == 0
            ? new()
            : ScoreTargets(caster, casterPosition, static _ => 1);
}
