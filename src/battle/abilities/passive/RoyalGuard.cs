/*
 * Protects a unit with a spawned guard, through three abilities that run on two different owners.
 * RoyalGuardAbility belongs to the protected unit and spawns the guard; the other two belong to
 * the guard and find the protected unit as its parent. Both protective triggers listen to
 * PreUnitAbility, so the places are swapped before the attack is carried out.
 */
namespace KalnBattle;

/// <summary>Spawns a guard at the first attack on the owner. The guard takes the owner's place at once.</summary>
public sealed class RoyalGuardAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Both utilities share one bucket, so the quality of the tile and the distance from enemies
    /// are weighed together.
    /// </summary>
    private static readonly UtilityDefinition _safePlace = new([new UtilityBucket([new(UtilityType.Tile), new(UtilityType.RoyalGuard_AvoidAdjacentEnemies)])]);

    /// <summary>
    /// The history check limits the spawn to one time. Without a free tile beside the owner the
    /// ability does not trigger, so that one use is kept for a later attack.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitAbility) & DSL.OwnerIsTarget & DSL.TriggeringAbilityHasAttackType(AbilityAttackType.DirectTargetAttack)
        & !DSL.HasTriggeredAbilityBeenTriggered(DSL.Owner, TriggeredAbilityType.RoyalGuard)
        & DSL.AmountIsEqualOrGreater(DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Owner)), DSL.One);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var free = DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Cache(DSL.Tiles(DSL.Owner))));
        // The cache is needed because the spawn fills the tile. Evaluated again, the search for
        // free tiles would pass over it, and the guard could not be found there below.
        var spot = DSL.Cache(DSL.First(DSL.SortTilesByUtility(free, DSL.Owner, _safePlace), 1));
        var guard = new SpawnUnitOptions
        {
            OverrideStats =
            [
                new(StatType.Health, StatPart.Initial, Config.GetVariableForLevel(Var.summonHp, abilityState)),
                new(StatType.Attack, StatPart.Initial, Config.GetVariableForLevel(Var.summonDmg, abilityState)),
                new(StatType.Armor, StatPart.Initial, Config.GetVariableForLevel(Var.summonArmor, abilityState)),
            ],
        };
        // The spawn must come first, since the second step looks up the new unit on the cached
        // spot. The attacker is handed on as caster. A taunted owner still gets its guard, but no
        // immediate swap.
        return DSL.Spawn(DSL.Owner, spot, Config.GetStringConstant(Const.unitId), guard)
            & DSL.If(
                !DSL.HasEffect(DSL.Owner, EffectType.Taunted_OnlySpecificTargets),
                DSL.TriggerAbility(DSL.Cache(DSL.Units(spot, unique: true)), TriggeredAbilityType.RoyalGuard_Summon_Protect, caster: DSL.Caster));
    }
}

/// <summary>When the unit that spawned the guard is attacked, the guard swaps places with it.</summary>
public sealed class RoyalGuardProtectAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The owner here is the guard, so its parent is the unit to protect.
    /// </summary>
    private TargetsSelector Master => DSL.Parent(DSL.Owner);

    /// <summary>
    /// Both units must be able to switch, and the guard must stand beside its master; otherwise the
    /// attack keeps its target.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitAbility) & DSL.AreEqual(DSL.Target, Master)
        & DSL.TriggeringAbilityHasAttackType(AbilityAttackType.DirectTargetAttack) & DSL.IsAdjacent(DSL.Owner, Master)
        & DSL.CanSwitchPosition(Master) & DSL.CanSwitchPosition(DSL.Owner);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Caster_Id, DSL.Caster) & DSL.SwitchPosition(DSL.Owner, Master);
}

/// <summary>The guard joins the attacks of the unit that spawned it.</summary>
public sealed class RoyalGuardAttackAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The guard joins in only if the master's target is also adjacent to the guard.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.NormalAttack) & DSL.AreEqual(DSL.Caster, DSL.Parent(DSL.Owner)) & DSL.IsAdjacent(DSL.Owner, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.UseNormalAttack(DSL.Owner, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = true });
}
