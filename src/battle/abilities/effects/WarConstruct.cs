namespace KalnBattle;

/// <summary>Strikes back with the regular attack at every attack on the owner or on adjacent friends of the Sylvarin faction, as long as no enemy is adjacent.</summary>
public sealed class WarConstruct_CounterAttackEffect()
    : CounterAttackEffect(TurnsEnabled.Both, ActivationFrequency.Automatic, ActiveAbilityType.WarConstruct)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsZero(DSL.AdjacentEnemies(DSL.Owner, unique: true));
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;

    protected override AbilityTrigger GetAttackTrigger()
    {
        var friends = DSL.UnitsFromFaction(DSL.AdjacentFriends(DSL.Owner, unique: true, UnitSelectionType.Any), UnitFaction.Sylvarin, UnitSelectionType.Any);
        return !DSL.HasAdjacentEnemies(DSL.Owner, DSL.Tiles(DSL.Owner), includeSteppableOrObjects: false)
            & (DSL.OwnerIsTarget | DSL.Contains(friends, DSL.Target)) & DSL.IsInAttackRange(DSL.Owner, DSL.Caster);
    }

    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        DSL.UseNormalAttack(DSL.Owner, DSL.Caster, EffectType.WarConstruct_CounterAttack);

    /// <summary>Not supported: the damage is that of the regular attack.</summary>
    protected override IAmountFormula GetDamage(IEntity effect) => throw new NotSupportedException("It deals the damage of the regular attack");
}
