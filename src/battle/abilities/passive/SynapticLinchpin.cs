namespace KalnBattle;

/// <summary>Whenever a friend with synapse attacks, spawns units next to the target. The spawned units attack as well. The last attack of a dying owner counts, too.</summary>
public sealed class SynapticLinchpinAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    public string GetSummonId() => Config.GetStringConstant(Const.unitId);

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.NormalAttack, !(DSL.OwnerIsActor & DSL.TriggeringAbilityIs(TriggeredAbilityType.FinalJustice)))
        & DSL.HasTrait(DSL.Actor, UnitTrait.Synapse) & DSL.AreFriends(DSL.Owner, DSL.Actor) & DSL.IsAlive(DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.SortTilesByUtilityForSummon(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), UtilityType.Tile, DSL.Caster);
        var summon = DSL.If(
            !DSL.AmountIsEqualOrGreater(DSL.UnitsWithId(DSL.Children(DSL.Owner), GetSummonId()), Variable(Var.maxSummons, abilityState)),
            DSL.Spawn(
                DSL.Owner, DSL.First(tiles, 1), GetSummonId(),
                SummonOptions(abilityState) with { Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, DSL.Target, AbilityType) }));
        return DSL.Repeat(summon, Constant(Const.nrOfSummons));
    }
}
