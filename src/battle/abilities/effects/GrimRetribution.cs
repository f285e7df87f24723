namespace KalnBattle;

/// <summary>Shoots back when the owner, or an adjacent friend of the Umbrathi faction, is attacked. It does not when enemies are next to the owner.</summary>
public sealed class GrimRetribution_CounterAttackEffect()
    : CounterAttackEffect(TurnsEnabled.Enemy, ActivationFrequency.OncePerTurn, TriggeredAbilityType.GrimRetribution)
{
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;
    protected override IAmountFormula GetDamage(IEntity effect) => GetMinMaxDamage(effect, isPrediction: false);

    protected override AbilityTrigger GetAttackTrigger()
    {
        var friends = DSL.UnitsFromFaction(DSL.AdjacentFriends(DSL.Owner, unique: true, UnitSelectionType.Any), UnitFaction.Umbrathi, UnitSelectionType.Any);
        return !DSL.HasAdjacentEnemies(DSL.Owner, DSL.Tiles(DSL.Owner), includeSteppableOrObjects: false)
            & (DSL.OwnerOrOwnerTileIsTarget | DSL.Contains(friends, DSL.Units(DSL.Target, unique: true, UnitSelectionType.OnlyTargetable)))
            & DSL.IsInAttackRange(DSL.Owner, DSL.Caster);
    }

    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        AttackDamage(effect, Config.GetDamageProfile(), Config.GetNumberConstant(Const.nrOfHits));
}
