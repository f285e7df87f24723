namespace KalnBattle;

/// <summary>With each attack the owner spawns a minion, or makes adjacent minions attack as well, depending on its current order.</summary>
public sealed class ControlEdictAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    // The condition is also met by the last attack of a dying owner.
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.NormalAttack, !DSL.TriggeringAbilityIs(TriggeredAbilityType.FinalJustice)) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var unitId = Config.GetStringConstant(Const.unitId);
        var tiles = DSL.SortTilesByUtilityForSummon(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), UtilityType.Tile, DSL.Caster);
        var summon = DSL.If(
            !DSL.AmountIsEqualOrGreater(DSL.UnitsWithId(DSL.Children(DSL.Owner), unitId), Variable(Var.maxSummons, abilityState)),
            DSL.Spawn(DSL.Owner, DSL.First(tiles, 1), unitId, SummonOptions(abilityState)));
        var minions = DSL.UnitsWithTrait(DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true), UnitTrait.Summon), UnitTrait.Mechanical);
        var attack = DSL.Foreach(
            DSL.Filter(minions, DSL.IsInAttackRange(DSL.ActiveTarget, DSL.Target)),
            minion => DSL.UseNormalAttack(minion, DSL.Target, options: new() { SkipEndTurnFlag = true, SkipAbilityFlag = true }));
        return DSL.If(DSL.HasEffect(DSL.Owner, EffectType.ProtectorImperative), summon)
            + DSL.If(DSL.HasEffect(DSL.Owner, EffectType.ConquerorImperative), attack);
    }
}
