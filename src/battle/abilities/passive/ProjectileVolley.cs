namespace KalnBattle;

/// <summary>Base of volleys at random enemies in range, or at random tiles when there are none. Each projectile selects its target after the previous one has hit, and sets it on fire.</summary>
public abstract class ProjectileVolleyAbility(GroupType group, AbilityOrEffect source) : BaseTriggeredAbility
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);
    public int GetRange() => Config.GetNumberConstant(Const.range);

    public TargetsSelector GetTarget() => DSL.First(
        DSL.Randomize(DSL.Alive(DSL.SurroundingEnemies(DSL.Owner, GetRange(), unique: true)))
        + DSL.Randomize(DSL.SurroundingTiles(DSL.Owner, includeCenter: false, GetRange())),
        1);

    protected abstract int CountProjectiles(IEntity owner);

    public override void ExecuteBy(AbilityState abilityState, AbilityEntities entities, EventTriggerType triggerType)
    {
        var damage = GetDamage(abilityState);
        var count = CountProjectiles(entities.Owner);
        DSL.AtomicGroup(group, () =>
        {
            for (var i = 0; i < count; i++) Execute(Fire(damage), entities);
        });
    }

    private AbilityBehaviour Fire(IAmountFormula damage)
    {
        var target = DSL.Cache(GetTarget());
        var strike = DSL.If(
            DSL.HasUnit(target), DSL.AttackWithAbilityDamage(DSL.Owner, DSL.Units(target, unique: true), damage, source, DamageType.Physical),
            DSL.AttackTiles(target));
        return DSL.Group(DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.Tiles(target)) & strike, target, GroupType.Zinger);
    }
}
