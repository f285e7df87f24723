
namespace KalnBattle;

/// <summary>Attacks the target, and marks the tiles around it for a later attack.</summary>
public sealed class PoundThemToDustAbility() : AActiveAbility(
    new(false, TargetingRange.NormalAttack, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    /// <summary>A circle of tiles at the target without the caster, if possible away from the edge of the board.</summary>
    public TargetsSelector AdjacentTiles()
    {
        var centres = DSL.Filter(
            DSL.TargetTiles + DSL.AdjacentTiles(DSL.TargetTiles), DSL.AmountIsGreater(DSL.MinDistance(DSL.CasterTiles, DSL.ActiveTarget), DSL.One));
        var room = DSL.Count(DSL.AdjacentTiles(DSL.ActiveTarget) - DSL.CasterTiles);
        var centre = DSL.Cache(DSL.First(DSL.SortByFormula(centres, room), 1));
        return DSL.AdjacentTiles(centre) + centre;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.UseNormalAttack(DSL.Caster, DSL.Target, triggerAbilityOrEffect: AbilityType)
        & AddEffect(EffectType.PoundThemToDust_PendingTarget, AdjacentTiles())
        & AddEffect(EffectType.PoundThemToDust_PendingAttack, DSL.Owner),
        entities);
}
