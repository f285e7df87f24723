namespace KalnBattle;

/// <summary>Sets an area in front of the caster on fire and strikes it, and strikes it again later. Tiles with first aid are spared.</summary>
public abstract class TheWailingDoom(EffectType pendingAttack, EffectType pendingTarget) : AActiveAbility(
    new(
        false, TargetingRange.CustomRange(1), RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.CasterHas7Tiles),
    AbilityAttackType.Others)
{
    protected TargetsSelector Centre => DSL.CenterTiles(DSL.CasterTiles);
    protected IVectorFormula Ahead => DSL.DirectionTo(Centre, DSL.Target);

    public virtual TargetsSelector GetAffectedTiles() => DSL.EntitiesWithoutEffects(GetArea(), [EffectType.FirstAidHeal]);

    protected abstract TargetsSelector GetArea();

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        IsStraightAhead(casterTiles, target) ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    /// <summary>Whether the tile is straight ahead of the caster. A tile between two directions touches two tiles of the caster.</summary>
    private bool IsStraightAhead(List<IEntity> casterTiles, IEntity? target) =>
        new List<IEntity>(BattleQuery.GetAdjacentTiles(target)).FindAll(casterTiles.Contains).Count == 1;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var enemies = DSL.Enemies(DSL.Caster, DSL.Units(GetAffectedTiles(), unique: true));
        Execute(
            AddEffect(EffectType.Fire, GetAffectedTiles())
            & Strike(enemies, MinMaxDamage(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Flame))
            & AddEffect(pendingAttack, DSL.Caster)
            & AddEffect(pendingTarget, GetAffectedTiles()),
            entities);
    }
}
