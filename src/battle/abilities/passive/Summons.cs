/*
 * Brings units onto the board during the battle, and hurts the owner when some of them die. A
 * trigger picks the event; the behaviour then sorts or filters the free tiles, cuts them to the
 * wanted number and hands them to DSL.Spawn. Where newcomers attack at once, the spawn options
 * carry that behaviour, with DSL.ActiveTarget standing for the newcomer. Abilities that belong
 * together share no fields: they find each other's units by id, trait or parent on the board.
 */
namespace KalnBattle;

// Units that others call in the course of the battle.

/// <summary>Arrive along the front in every turn, and attack at once.</summary>
public sealed class Reinforcements_SummonAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    /// <summary>
    /// Free tiles are taken in row order, with chance deciding between columns. If fewer are free
    /// than nrOfSummons asks for, fewer units arrive.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.First(DSL.SortByRow(DSL.CanAddUnit(DSL.AllTiles()), sameColumnIsRandom: true), Variable(Var.nrOfSummons, abilityState)),
        Config.GetStringConstant(Const.unitId), SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget) });
}

/// <summary>Their deaths hurt the owner.</summary>
public sealed class Reinforcements_DamageAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The side is judged by the original team, so a unit that has changed sides still counts for
    /// its first owner. Visual ids are compared instead of plain unit ids, so units that share the
    /// visual id of the configured one count too.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & !DSL.OwnerIsTarget
        & DSL.AreFriends(DSL.Owner, DSL.Target, UnitTeamSelectionType.ByOriginalTeam)
        & DSL.AreEqual(DSL.VisualUnitIdFromUnit(DSL.Target), DSL.VisualUnitIdFromUnitId(DSL.Get(Config.GetStringConstant(Const.unitId))));

    /// <summary>
    /// The owner is both source and target of the damage. DSL.Inform passes on which unit's death
    /// caused it.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Owner, DmgDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Psychic), hits: 1, AbilityType)
        & DSL.Inform(TagKey.Custom_Unit_Id, DSL.Target);
}

/// <summary>Comes once in a battle, when there is none of its kind on the owner's side.</summary>
public sealed class ScreamerInvocation_SummonAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The last condition makes this happen once: after the first summon the ability counts as
    /// triggered, even if the daemon dies later. A living daemon on the owner's side from any other
    /// source only delays it.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn()
        & DSL.AmountIsZero(DSL.UnitsWithTrait(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), UnitTrait.Daemon))
        & !DSL.HasTriggeredAbilityBeenTriggered(DSL.Owner, AbilityType);

    /// <summary>
    /// The abilities of the summoned unit get at least level 1: an ability level of 0 becomes 1,
    /// while 3 stays 3.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Caster, DSL.Cache(DSL.PickRandomly(DSL.CanAddUnit(DSL.AllTiles()), Constant(Const.nrOfSummons)), matchAbilityEntities: false),
        Config.GetStringConstant(Const.unitId),
        SpawnUnitOptions.WithStatsFromConfig(
            Config, abilityState, abilitiesLevel: DSL.Direct(Math.Max(1, abilityState.Level.GetValue())),
            variableMultiplierPercentage: DSL.Direct(abilityState.VariableMultiplierPercentage)));
}

/// <summary>The death of such a creature hurts the owner.</summary>
public sealed class ScreamerInvocation_TakeDamageAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Keeps these runs out of the has-been-triggered record, so a daemon's death does not count as
    /// a use.
    /// </summary>
    public override bool CountsForHasBeenTriggered => false;

    /// <summary>
    /// Goes by trait and not by id, so the death of any friendly daemon hurts the owner, however it
    /// came to the board.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDeath) & DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.HasTrait(DSL.Target, UnitTrait.Daemon);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.DirectDamage(DSL.Caster, DSL.Owner, Variable(Var.hp, abilityState), TriggeredAbilityType.IllusionsOfZavrith);
}

/// <summary>Leaves a decoy where it stops. Between two of them, one turns out to be a real fighter.</summary>
public sealed class SpiritualLeaderAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Waits for the final tile, so tiles crossed on the way leave no decoy.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        const UnitSelectionType alive = UnitSelectionType.OnlyAlive;
        // The choice is cached because it is used twice, as the condition and as the place of the
        // spawn. Without a free tile beside the owner it is empty and no decoy appears.
        var decoyTile = DSL.Cache(
            DSL.First(DSL.SortTilesByUtilityForSummon(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), UtilityType.Tile, DSL.Caster), 1),
            matchAbilityEntities: false);
        // Only living decoys beside the owner count. An untargetable one is ignored unless it was
        // just summoned, which lets the new decoy complete a pair at once.
        var decoys = DSL.Filter(
            DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true, alive), UnitTrait.Decoy, alive),
            !DSL.HasFlag(DSL.ActiveTarget, UnitFlag.Untargetable) | DSL.HasEffect(DSL.ActiveTarget, EffectType.DecoysAndMisdirection_JustSummonedEffect));
        // The two steps are independent: with no room for a new decoy, two older ones can still
        // produce the fighter. One decoy at random gives its tile, so the player cannot tell
        // beforehand which.
        return DSL.If(decoyTile, Summon(decoyTile, Const.unitId_2, default, GroupType.SpiritualLeader_SummonDecoy))
            & DSL.If(
                DSL.AmountIsEqualOrGreater(decoys, DSL.Two),
                Summon(DSL.MainTileOfUnits(DSL.PickRandomly(decoys, 1)), Const.unitId, SummonOptions(abilityState), GroupType.SpiritualLeader_SummonNeophyte));
    }

    private AbilityBehaviour Summon(TargetsSelector tile, AbilityConstantType unitId, SpawnUnitOptions options, GroupType group) =>
        DSL.Group(DSL.Spawn(DSL.Owner, tile, Config.GetStringConstant(unitId), options), DSL.Owner, group);
}

/// <summary>Two others take the place of the owner when it dies, and fight on if it is their turn.</summary>
public sealed class SplitAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The trigger is the owner's own death, so a dead owner must not block the ability.
    /// </summary>
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath2(triggerOnOverkill: false, triggerOnSteppable: false) & DSL.OwnerIsTarget;

    /// <summary>
    /// Up to two random free tiles beside the owner are used: with one free tile one unit appears,
    /// with none nobody does. The turn is checked in the newcomers' behaviour, so they appear in
    /// either case but attack only in the owner's turn.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.PickRandomly(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), 2), Config.GetStringConstant(Const.unitId),
        SummonOptions(abilityState) with { Behaviour = DSL.If(DSL.IsOwnersTurn(), DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget)) });
}

/// <summary>Joins the owner's attacks.</summary>
public sealed class DovozHoundSummonUnitAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    public string GetSummonId() => Config.GetStringConstant(Const.unitId);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.SortTilesByUtilityForSummon(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), UtilityType.Tile, DSL.Caster);
        // The limit covers all living friends with this id, not just those the owner called. If
        // maxSummons is 3 and two owners have called three between them, neither gets another.
        return DSL.If(
            !DSL.AmountIsEqualOrGreater(DSL.UnitsWithId(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), GetSummonId()), Constant(Const.maxSummons)),
            DSL.Spawn(
                DSL.Owner, DSL.First(tiles, 1), GetSummonId(),
                SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget) }));
    }
}

/// <summary>Join the attacks of all units through which the swarm thinks. The last attack of a dying owner counts.</summary>
public sealed class SynapticLinchpinAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    public string GetSummonId() => Config.GetStringConstant(Const.unitId);

    /// <summary>
    /// The second argument says when the owner must be alive. It is false only if the owner itself
    /// acts through FinalJustice, so that attack still calls units; attacks by other synapse units
    /// need a living owner.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.NormalAttack, !(DSL.OwnerIsActor & DSL.TriggeringAbilityIs(TriggeredAbilityType.FinalJustice)))
        & DSL.HasTrait(DSL.Actor, UnitTrait.Synapse) & DSL.AreFriends(DSL.Owner, DSL.Actor) & DSL.IsAlive(DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.SortTilesByUtilityForSummon(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), UtilityType.Tile, DSL.Caster);
        // Here the limit counts the owner's own children, so several owners do not use up each
        // other's share.
        var summon = DSL.If(
            !DSL.AmountIsEqualOrGreater(DSL.UnitsWithId(DSL.Children(DSL.Owner), GetSummonId()), Variable(Var.maxSummons, abilityState)),
            DSL.Spawn(
                DSL.Owner, DSL.First(tiles, 1), GetSummonId(),
                SummonOptions(abilityState) with { Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, DSL.Target, AbilityType) }));
        // The limit is part of the repeated step and is tested again each time. With a limit of 3,
        // two children and nrOfSummons 2, the first round spawns one and the second spawns none.
        return DSL.Repeat(summon, Constant(Const.nrOfSummons));
    }
}

/// <summary>Rise in every turn, rather not beside enemy heroes.</summary>
public sealed class TheWrathfulDeadAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // DSL.ActiveTarget is the tile being scored, so this selects enemy heroes beside that
        // tile, as seen by the owner.
        var heroesBeside = DSL.HeroUnits(DSL.AdjacentEnemies(DSL.Owner, DSL.ActiveTarget, unique: true));
        // A tile beside an enemy hero scores -1, any other 1. Low scores are not excluded, so such
        // tiles are still used when the better ones run out. Shuffling first keeps equal tiles
        // from being filled in a fixed order.
        var tiles = DSL.SortByFormula(
            DSL.CanAddUnit(DSL.Randomize(DSL.AllTiles())), DSL.ConditionalAmount(DSL.AmountIsGreaterThanZero(heroesBeside), -1, 1));
        return DSL.Spawn(DSL.Owner, DSL.First(tiles, Constant(Const.nrOfSummons)), Config.GetStringConstant(Const.unitId), SummonOptions(abilityState));
    }
}

/// <summary>The deaths of the owner's side hurt it.</summary>
public sealed class TheWrathfulDeadAbility_Overkill : BaseTriggeredAbility
{
    /// <summary>
    /// Unlike Reinforcements_DamageAbility, this does not look at the unit's id: every other unit
    /// that began on the owner's side counts.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & !DSL.OwnerIsTarget
        & DSL.AreFriends(DSL.Owner, DSL.Target, UnitTeamSelectionType.ByOriginalTeam);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The target is already dead, so the selection must admit units in any state. The maximum
        // is read because current health says nothing after death: with a maximum of 80 and a
        // healthPct of 10, the owner loses 8.
        var health = DSL.StatAmount(DSL.Target, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.Any);
        return DSL.DirectDamage(DSL.Owner, DSL.Owner, DSL.PercentageOf(health, Constant(Const.healthPct)), AbilityType)
            & DSL.Inform(TagKey.Custom_Unit_Id, DSL.Target);
    }
}

/// <summary>Creatures of two kinds pour in near the enemies at the end of every turn. Those of the one kind keep apart from each other.</summary>
public abstract class AUnbridledCarnageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var apartId = Config.GetStringConstant(Const.unitId_2);
        // Asks for a single tile, because the comparer can only take account of units that already
        // stand on the board. These units get an attack of 0.
        var apart = DSL.Spawn(
            DSL.Caster, NearestTiles(DSL.One, new UnbridledCarnageUnitAvoidanceComparer(Query, apartId)), apartId,
            WithStats(0, Config.GetVariableForLevel(Var.summonHp_2, abilityState)));
        var others = DSL.Spawn(
            DSL.Caster, NearestTiles(DSL.RandomAmount(Constant(Const.minSummons), Constant(Const.maxSummons))), Config.GetStringConstant(Const.unitId),
            WithStats(Config.GetVariableForLevel(Var.summonDmg, abilityState), Config.GetVariableForLevel(Var.summonHp, abilityState)));
        // The units that keep apart come first, one in each round, so each choice sees those
        // placed before. The others follow in one spawn and fill the nearest tiles left.
        return DSL.Repeat(apart, DSL.RandomAmount(Constant(Const.minSummons_2), Constant(Const.maxSummons_2))) + others;
    }

    /// <summary>
    /// Distance to the enemies decides first, and the secondary ordering only ranks tiles that are
    /// equally near. Without one, the shuffled order decides between them.
    /// </summary>
    private TargetsSelector NearestTiles(IAmountFormula amount, IComparer<IEntity>? secondaryOrdering = null) =>
        DSL.NearestFreeTilesAmount(DSL.TilesWithEnemies(DSL.Caster), DSL.Randomize(DSL.AllTiles()), amount, secondaryOrdering);

    private static SpawnUnitOptions WithStats(int attack, int health) =>
        new() { OverrideStats = [new(StatType.Attack, StatPart.Initial, attack), new(StatType.Health, StatPart.Initial, health)] };

    /// <summary>Puts tiles first that have fewer units of a kind beside them.</summary>
    public sealed class UnbridledCarnageUnitAvoidanceComparer(IBattleQuery query, string unitIdToAvoid) : IComparer<IEntity>
    {
        private readonly IBattleQuery _query = query;
        private readonly string _unitIdToAvoid = unitIdToAvoid;

        /// <summary>
        /// Ascending order: a tile with 0 such neighbours compares as less than one with 2 and so
        /// comes first.
        /// </summary>
        public int Compare(IEntity? x, IEntity? y) => Count(x).CompareTo(Count(y));

        private int Count(IEntity? tile)
        {
            // Ids are compared without their level, so units of the avoided kind count at any
            // level.
            var count = 0;
            foreach (var unit in _query.GetAdjacentUnits(tile))
                if (unit.GetUnitIdWithoutLevel() == _unitIdToAvoid)
                    count++;
            return count;
        }
    }
}

/// <summary>
/// Both concrete classes take everything from the base, so a change there affects the two alike.
/// </summary>
public sealed class UnbridledCarnageAbility : AUnbridledCarnageAbility;

public sealed class UnbridledCarnageReworkedAbility : AUnbridledCarnageAbility;

/// <summary>Reinforcements come over the edge of the board after every turn, and attack at once.</summary>
public sealed class CallInReinforcementsAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitFinishedTurn) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var utility = new UtilityDefinition([new([new(UtilityType.PowerUp), new(UtilityType.TileDistance)])]);
        // Only free tiles on the edge are ranked, by power-ups and by distance as seen from the
        // owner. When the edge is full the list is empty and nobody arrives.
        var tiles = DSL.SortTilesByUtilityForSummon(DSL.EdgeTiles(DSL.CanAddUnit(DSL.AllTiles())), utility, DSL.Owner);
        return DSL.Spawn(
            DSL.Caster, DSL.First(tiles, 1), Config.GetStringConstant(Const.unitId),
            SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget) });
    }
}

/// <summary>Others of its kind join the owner while it is unhurt, the fewer the more there are.</summary>
public sealed class PileInAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Health must equal its maximum exactly, so a single lost point stops the ability until the
    /// owner is healed. The owner must also have finished at least two turns.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn() & DSL.OwnerHasFinishedMinTurns(2)
        & DSL.AmountIsEqual(DSL.StatAmount(DSL.Owner, StatType.Health), DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var kin = DSL.Friends(DSL.Owner, DSL.UnitsWithSameVisualId(DSL.Owner));
        // Each of the owner's kin lowers the chance by chance_2. With a chance of 50 and a
        // chance_2 of 10, three kin leave 20, and five leave nothing.
        return DSL.If(
            DSL.Maybe(DSL.Subtract(Constant(Const.chance), DSL.Multiply(DSL.Count(kin), Constant(Const.chance_2)))),
            DSL.Spawn(DSL.Owner, DSL.RandomAdjacentFreeTile(DSL.Owner, DSL.One), Config.GetStringConstant(Const.summonId), SummonOptions(abilityState)),
            DSL.Nothing());
    }
}

/// <summary>A ward comes to the owner's side just before the damage does. There are no more than two.</summary>
public sealed class TwyrraOstelleAbility : BaseTriggeredAbility
{
    /// <summary>
    /// Runs ahead of abilities with a lower priority, since the ward has to stand before the damage
    /// is dealt.
    /// </summary>
    public override AbilityPriority Priority => AbilityPriority.First;
    public override bool AllowInAtomicMode => true;

    /// <summary>
    /// Only the first damaging hit of a series counts, so an attack with several hits brings one
    /// ward. The limit of two includes children in any state, so a dead ward that is still listed
    /// keeps its place.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreDamageTaken, ownerNeedsToBeAlive: false) & DSL.IsFirstDamagingHitInSeries() & DSL.OwnerIsTarget
        & DSL.IsEmptyOrSteppable(DSL.AdjacentTiles(DSL.Owner))
        & !DSL.AmountIsEqualOrGreater(
            DSL.UnitsWithId(DSL.Children(DSL.Owner), Config.GetStringConstant(Const.unitId), UnitSelectionType.Any), DSL.Two);

    /// <summary>
    /// The tile the owner is about to move to is left out, so the ward cannot block it. The ward
    /// gets its effect before other triggers react to its arrival. Lifewards is triggered after the
    /// spawn because it is meant for the newest child, which DSL.Last takes from the end of the
    /// list.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Spawn(
            DSL.Owner, DSL.PickRandomly(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner) - DSL.PendingMovingTile(DSL.Owner)), 1),
            Config.GetStringConstant(Const.unitId),
            SummonOptions(abilityState) with
            {
                BehaviourBeforeTriggers = DSL.AddEffect(EffectType.TwyrraOstelle_JustSummonedEffect, AbilityStateReference, DSL.Target),
            })
        & DSL.TriggerAbility(
            DSL.Last(DSL.Children(DSL.Owner)), TriggeredAbilityType.Lifewards, DSL.Actor, DSL.Caster, DSL.Owner,
            selectionType: UnitSelectionType.OnlyAlive);
}
