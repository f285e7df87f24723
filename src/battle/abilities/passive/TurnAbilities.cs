/*
 * Holds independent abilities that act at turn starts and ends, on arrival at a tile, or with an
 * attack. In each, the trigger decides when it runs and the behaviour is put together from
 * selectors and formulas that are worked out against the battle. The classes keep no state of
 * their own; what must last is stored as effects on units or tiles. Where several steps need the
 * same unit or tile, the selector is cached, because a second look could give another result.
 */
namespace KalnBattle;

// What units do in their own turn besides what they are told to.

/// <summary>Melee attacks weaken the target's armour for good.</summary>
public sealed class AdaptiveToxinsAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Both conditions are needed: the ability must be melee and must attack its target directly,
    /// so melee abilities of other attack types do not weaken armour.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitAbility) & DSL.OwnerIsCaster & DSL.IsMeleeAttack()
        & DSL.TriggeringAbilityHasAttackType(AbilityAttackType.DirectTargetAttack);

    /// <summary>
    /// The configured reduction is a positive number, and Negative turns it into a loss.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddStaticStatModifierEffect(
        DSL.Target, EffectType.AdaptiveToxins, StatType.FixedArmor, DSL.Negative(Variable(Var.armorReduction, abilityState)));
}

/// <summary>Shields a friend near the place where the owner stops: rather a near one, of its faction, of chaos. Alone it shields itself.</summary>
public sealed class ArcaneShieldAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var friends = DSL.UnitsWithoutTrait(DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true), UnitTrait.Steppable);
        // The lowest score wins. A friend at distance 1 scores 3 to 5 and one at distance 2 scores
        // 6 to 8, so nearness decides first. The owner gets at least range * 3 + 4, which is 10
        // for range 2, and is taken only when no friend is there. The shuffle beforehand varies
        // the choice among equal friends.
        var chosen = DSL.Cache(DSL.First(DSL.SortByFormula(DSL.Randomize(friends) + DSL.Owner, Score, ascending: true), 1), matchAbilityEntities: false);
        return DSL.CreateShield(chosen, Variable(Var.shieldHp, abilityState), friendly: true, DSL.TurnsFromRounds(1), AbilityType, combineAmount: true);
    }

    /// <summary>A tile counts more than faction and trait together, and the owner comes after everybody.</summary>
    private IAmountFormula Score => DSL.Sum(
        DSL.Multiply(DSL.AverageDistance(DSL.Owner, DSL.ActiveTarget), DSL.Direct(3)),
        DSL.ConditionalAmount(DSL.IsSameFaction(DSL.Owner, DSL.ActiveTarget), DSL.Zero, DSL.One),
        DSL.ConditionalAmount(DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Chaos), DSL.Zero, DSL.One),
        DSL.ConditionalAmount(DSL.AreEqual(DSL.ActiveTarget, DSL.Owner), DSL.Direct(Config.GetNumberConstant(Const.range) * 3 + 4)));
}

/// <summary>Hurts all enemies beside the owner when its turn starts, summons twice as much.</summary>
public sealed class ArchContaminatorAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    /// <summary>
    /// Every enemy gets an attack of its own because the damage depends on its health and traits.
    /// Math.Max guarantees one hit where GetHits gives zero.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Foreach(
        DSL.AdjacentEnemies(DSL.Owner, unique: true),
        enemy => DSL.AttackWithAbilityDamage(
            DSL.Owner, enemy, Damage(enemy, abilityState), GetDamageProfile(), Math.Max(GetHits(), 1), TriggeredAbilityType.ArchContaminator));

    /// <summary>
    /// Adds a random percentage of the enemy's maximum health to the normal damage, then doubles
    /// the whole sum for summons. With 20 normal damage, 200 maximum health and a share of 10, that
    /// is 20 + 20 = 40, or 80 against a summon.
    /// </summary>
    private IAmountFormula Damage(TargetsSelector enemy, AbilityState abilityState)
    {
        var share = DSL.RandomAmount(Constant(Const.extraDmgPct), Constant(Const.extraDmgPct_2));
        var damage = DSL.Sum(MinMaxDamage(abilityState), DSL.PercentageOf(DSL.StatAmount(enemy, StatType.Health, StatPart.Maximum), share));
        return DSL.Multiply(damage, DSL.ConditionalAmount(DSL.HasTrait(enemy, UnitTrait.Summon), DSL.Two, DSL.One));
    }
}

/// <summary>
/// Resets the owner's active ability at the start of each of its turns, without asking whether it
/// was used.
/// </summary>
public sealed class ArmouredMightAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.IsOwnersTurn();
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.ResetActiveAbility(DSL.Owner);
}

/// <summary>A raging unit acts by itself.</summary>
public sealed class BlackRage_ActivationAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The effect is looked up at every turn start, so the ability may stay on a unit that is not
    /// raging and then does nothing.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & DSL.HasEffect(DSL.Owner, EffectType.BlackRage_AutomaticUnit);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.PerformAIAction(DSL.Owner, actAsAGroup: false, forced: false);
}

/// <summary>Calls others to a corner of the board in every turn, each time to another one.</summary>
public sealed class VuzarAzevEzaduZadirEraRurezAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Cached because the spawn fills the corner: a new search for unoccupied corners would put
        // the cooldown on a different one.
        var tiles = DSL.Cache(
            DSL.VuzarAzevEzaduZadirEraRurezSelector(
                DSL.CornerTiles(DSL.AllTiles()), unoccupiedOnly: true, EffectType.VuzarAzevEzaduZadirEraRurez_Cooldown),
            matchAbilityEntities: false);
        // The cooldown is set at the end of a turn and lasts one turn more than a round, so that
        // the corner is still barred when the owner's next turn ends.
        return DSL.Spawn(DSL.Owner, tiles, Config.GetStringConstant(Const.unitId), SummonOptions(abilityState))
            & DSL.AddEffect(
                EffectType.VuzarAzevEzaduZadirEraRurez_Cooldown, AbilityStateReference, DSL.Owner, tiles, DSL.Sum(DSL.TurnsFromRounds(1), DSL.One));
    }
}

/// <summary>Strikes an enemy beside the place where the owner stops, and weakens its armour.</summary>
public sealed class ChampionOfTheFeastAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Read by the trigger, to make sure that somebody can be struck, and again by the behaviour,
    /// to choose whom.
    /// </summary>
    private TargetsSelector PossibleTargets => DSL.Damageable(DSL.AdjacentEnemies(DSL.Caster, unique: true));

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor & DSL.AmountIsGreaterThanZero(PossibleTargets);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Immune units are chosen only if nobody else is there. The cache holds the random pick,
        // so the armour loss reaches the unit that was struck.
        var target = DSL.Cache(
            DSL.PickRandomly(DSL.UnitsWithoutTrait(PossibleTargets, UnitTrait.Immune), 1, includeTaunt: true)
                .Otherwise(DSL.PickRandomly(PossibleTargets, 1, includeTaunt: true)),
            matchAbilityEntities: false);
        // Only a target that survives the strike loses armour.
        return DSL.AttackWithAttackDamage(
                DSL.Owner, target, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Power), GetHits(), AbilityType)
            + DSL.If(
                DSL.IsAlive(target),
                DSL.AddStaticStatModifierEffect(
                    target, EffectType.ChampionOfTheFeast_ReduceArmor, StatType.FixedArmor, DSL.Negative(Variable(Var.armorReduction, abilityState))));
    }
}

/// <summary>With its attack the owner calls a minion, or lets those beside it attack as well, by the order in force.</summary>
public sealed class ControlEdictAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    // The last attack of a dying owner counts.
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.NormalAttack, !DSL.TriggeringAbilityIs(TriggeredAbilityType.FinalJustice)) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var unitId = Config.GetStringConstant(Const.unitId);
        var tiles = DSL.SortTilesByUtilityForSummon(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), UtilityType.Tile, DSL.Caster);
        // The limit counts the owner's children with this unit id. With maxSummons at 2, a third
        // is not called while two are there.
        var summon = DSL.If(
            !DSL.AmountIsEqualOrGreater(DSL.UnitsWithId(DSL.Children(DSL.Owner), unitId), Variable(Var.maxSummons, abilityState)),
            DSL.Spawn(DSL.Owner, DSL.First(tiles, 1), unitId, SummonOptions(abilityState)));
        // Summoned mechanical friends beside the owner qualify, whoever summoned them.
        var minions = DSL.UnitsWithTrait(DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true), UnitTrait.Summon), UnitTrait.Mechanical);
        // Only minions that have the owner's target in their own range join in. The options keep
        // the extra attack from setting the flags for an ended turn and a used ability.
        var attack = DSL.Foreach(
            DSL.Filter(minions, DSL.IsInAttackRange(DSL.ActiveTarget, DSL.Target)),
            minion => DSL.UseNormalAttack(minion, DSL.Target, options: new() { SkipEndTurnFlag = true, SkipAbilityFlag = true }));
        // The effect on the owner is the order in force. With neither effect nothing happens, and
        // with both, both parts run.
        return DSL.If(DSL.HasEffect(DSL.Owner, EffectType.ProtectorImperative), summon)
            + DSL.If(DSL.HasEffect(DSL.Owner, EffectType.ConquerorImperative), attack);
    }
}

/// <summary>Pins whom the owner hurts.</summary>
public sealed class ElectroShockAbility : BaseTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Melee;

    /// <summary>
    /// Listens for damage rather than for an attack, so damage from the owner's abilities pins as
    /// well.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.DamageTaken) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Target);
}

/// <summary>Finds a place for an owner who has left the board and not come back when its turn is over. Without one it is lost.</summary>
public sealed class FlarretsStrike_FallbackAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitFinishedTurn) & DSL.OwnerIsActor & DSL.HasEffect(DSL.Owner, EffectType.FlarretsStrike_TeleportingIn);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // May find no tile when the board is full, and the move below then has nowhere to go.
        var tile = DSL.Cache(
            DSL.First(DSL.SortTilesByUtility(DSL.CanAddUnit(DSL.AllTiles()), DSL.Caster, UtilityType.UnitMovement), 1), matchAbilityEntities: false);
        // Whether the move worked is judged afterwards, by whether the unit stands on a tile. Only
        // if it does not is the teleport effect removed and the unit killed, in that order.
        return DSL.MoveUnit(DSL.Caster, tile) & DSL.AddEffect(EffectType.FlarretsStrike_AlreadyUsedTile, AbilityStateReference, tile, DSL.One)
            & DSL.If(
                !DSL.HasTile(DSL.Tiles(DSL.Caster)),
                DSL.RemoveEffect(DSL.Owner, EffectType.FlarretsStrike_TeleportingIn)
                & DSL.Kill(DSL.Caster, DSL.Caster, KillUnitBehaviourOptions.ForDirectKill()));
    }
}
