
namespace KalnBattle.AI;

/// <summary>Hatches tadpoles where there are at least five free tiles next to enemies. When the caster has lost half of its health, one is enough.</summary>
public sealed class HatchTadpolesPlaybook() : Playbook<HatchTadpolesAbility>(ActiveAbilityType.HatchTadpoles)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(
        casterPosition, caster, AmountOfTadpolesSpawned(caster, casterPosition.MainTile),
        minUtility: caster.GetStat(StatType.Health, StatPart.CurrentPct) <= 50 ? 1 : 5);

    private int AmountOfTadpolesSpawned(IEntity caster, IEntity? casterTile) =>
        Ability.AdjacentFreeTilesOfEnemies().Count(new AbilityEntities(caster: caster, casterTile: casterTile));
}
