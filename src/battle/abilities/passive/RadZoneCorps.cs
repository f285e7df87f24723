namespace KalnBattle;

/// <summary>Calls drones along the front, and spoils a whole row: that of most enemies when the owner stands in poison, else its own.</summary>
public sealed class RadZoneCorps_EndTurnAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Onto steppable enemies first, onto those of its own side last.
        var order = DSL.ConditionalAmount(
            DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Steppable), DSL.ConditionalAmount(DSL.AreEnemies(DSL.Owner, DSL.ActiveTarget), 0, 2), DSL.One);
        var tiles = DSL.First(
            DSL.SortByRow(DSL.CanAddUnit(DSL.AllTiles()), sameColumnIsRandom: true, order), Variable(Var.nrOfSummons, abilityState));
        var row = DSL.ConditionalAmount(
            DSL.HasEffect(DSL.MainTileOfUnits(DSL.Owner), EffectType.Contaminated), DSL.RowWithMostUnits(DSL.Owner, onlyEnemies: true),
            DSL.UnitRow(DSL.Owner));
        return DSL.Spawn(DSL.Owner, tiles, Config.GetStringConstant(Const.unitId), SummonOptions(abilityState))
            + DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, DSL.Walkable(DSL.TilesAtRow(DSL.AllTiles(), row)));
    }
}

/// <summary>Hurts all enemies whose armour is weakened.</summary>
public sealed class RadZoneCorps_StartTurnAbility : BaseTriggeredAbility
{
    public override AbilityPriority Priority => AbilityPriority.Late;

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var enemies = DSL.NonSteppableOrObjectUnits(DSL.Enemies(DSL.Owner, DSL.AllAliveUnits()));
        return DSL.AttackWithAttackDamage(
            DSL.Owner, DSL.Filter(enemies, DSL.HasNegativeModifier(DSL.ActiveTarget, StatType.FixedArmor)), MinMaxDamage(abilityState),
            GetDamageProfileOrDefault(DamageProfileType.Toxic), GetHits(), TriggeredAbilityType.RadZoneCorps);
    }
}
