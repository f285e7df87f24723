
namespace KalnBattle.AI;

/// <summary>Hatches where there is much room beside enemies, or, badly hurt, any. Among enemies, who can shoot does not go and look for them, but waits for whoever comes.</summary>
public sealed class HatchTadpolesPlaybook() : Playbook<HatchTadpolesAbility>(ActiveAbilityType.HatchTadpoles)
{
    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles)
    {
        if (!unit.HasRangedWeapon() || State.Get(unit.GetCurrentOwnerEntityId())?.GetPlayerComponent()?.Type != PlayerType.AI) return;
        var start = unit.GetMainTile(State);
        var apart = allMovementTiles.FindAll(position => position.MainTile == start || Query.GetAdjacentEnemies(position, unit).Count == 0);
        if (apart.Count > 0) allMovementTiles = apart;
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(
        casterPosition, caster, AmountOfTadpolesSpawned(caster, casterPosition.MainTile),
        minUtility: caster.GetStat(StatType.Health, StatPart.CurrentPct) <= 50 ? 1 : 5);

    private int AmountOfTadpolesSpawned(IEntity caster, IEntity? casterTile) =>
        Ability.AdjacentFreeTilesOfEnemies().Count(new AbilityEntities(caster: caster, casterTile: casterTile));
}
