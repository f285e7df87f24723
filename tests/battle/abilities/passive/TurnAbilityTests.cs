/*
 * Plays short scripted battles and checks what passive abilities do to health, stats, effects and
 * positions. A test sets an ability's constants with Configure, places pieces for the two sides,
 * You and Foe, and then drives the battle by moving, striking, raising an event or ending turns.
 * The bench's Battle is the shared state, so the order of these steps is part of what is tested:
 * constants are set before the pieces that use them are added. Where a constant has two values,
 * pieces of level 2 use the second. The expected numbers start from a plain piece with 100 health,
 * 10 damage and 3 movement.
 */
namespace KalnBattle.Tests;

/// <summary>What units do by themselves in the course of turns, when they move, and while others are near.</summary>
public class TurnAbilityTests : AbilityBench
{
    /// <summary>
    /// Equal minimum and maximum take the roll out of the damage, so one hit brings a fresh piece
    /// from 100 to exactly 93.
    /// </summary>
    private const string Strong = "minDmg 7, maxDmg 7, nrOfHits 1";

    private Piece AddFriend(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.You, column, row, configure);
    private Piece AddEnemy(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.Foe, column, row, configure);
    /// <summary>
    /// Gives 0 when the unit does not own the effect, so a result of 0 does not tell a missing
    /// effect from one without a level.
    /// </summary>
    private int Level(Piece unit, EffectType type) => unit.Entity.GetOwnedEffect(Battle.State, type)?.GetEffectLevel() ?? 0;
    /// <summary>
    /// Looks at the tile, not at the unit on it, and counts effects that are present but not
    /// active.
    /// </summary>
    private bool HasEffect(int column, int row, EffectType type) => Battle.Tile(column, row).HasEffect(Battle.State, type, onlyActive: false);
    /// <summary>
    /// The pool can still hold the dead, so the check for life is what makes a destroyed drone drop
    /// out of the count.
    /// </summary>
    private int CountUnits(string id) => Battle.State.GetPool(EntityPool.AllUnits).Count(unit => unit.GetUnitIdWithoutLevel() == id && unit.IsAlive(Battle.State));
    /// <summary>
    /// Raises movement from 3 to 9 for walks longer than a plain piece can make. It is a delegate,
    /// so a test joins it to other settings with +.
    /// </summary>
    private static readonly Action<UnitConfiguration> _swift = unit => unit.Movement = 9;

    /// <summary>
    /// Runs the effect with the unit as Owner. The tested number goes in as StartLevel, while the
    /// state reference stays at 1 whatever level is asked for.
    /// </summary>
    private void AddVengeance(Piece unit, int level) => Battle.Run(
        DSL.AddEffect(
            EffectType.MachineVengeance, DSL.Direct(new AbilityStateReference(1)), DSL.Owner, DSL.Owner,
            new AddEffectBehaviourOptions { StartLevel = DSL.Direct(level) }),
        unit);

    // Moving

    [Theory]
    [InlineData(2, false)] // the first tile counts
    [InlineData(1, true)]
    public void GoingAtFullThrottleMayBeTheEnd(int steps, bool isAlive)
    {
        // Chance 100 makes the outcome certain. With the starting tile counted, two steps cover
        // three tiles and reach the configured 3, which is fatal; one step covers two and the unit
        // lives.
        Configure(TriggeredAbilityType.FullThrottle, "movement 3, chance 100");
        var unit = AddFriend(4, 8, With(TriggeredAbilityType.FullThrottle) + _swift);
        AddFriend(0, 0);
        AddEnemy(8, 0);
        Battle.Move(unit, 4, 8 - steps);
        Assert.Equal(isAlive, unit.IsAlive);
    }

    /// <summary>
    /// The effect is given when the unit's own turn ends, and a single step earlier in that turn is
    /// enough to lose it.
    /// </summary>
    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void WhoStandsStillHardens(bool moves, bool isHard)
    {
        Configure(TriggeredAbilityType.GuardianOrganism, "dmgPctReduction 30 30, maxDmg 20 20");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.GuardianOrganism));
        AddFriend(0, 0);
        AddEnemy(8, 8);
        if (moves) Battle.Move(unit, 4, 5);
        Battle.EndTurn(Battle.You);
        Assert.Equal(isHard, unit.Has(EffectType.GuardianOrganism_DamageReduction));
    }

    /// <summary>An enemy with a neighbour is worth more than one alone.</summary>
    [Fact]
    public void FuryStrikesThroughOneMindIntoAnother()
    {
        // The mover ends on 4/4, touching both the lone enemy on 4/5 and the first of the pair on
        // 4/3. The pair is preferred, and the second enemy on 4/2 is reached through the first
        // although it is two tiles away.
        Configure(TriggeredAbilityType.FuryOfTheAncients, Strong + ", effectTurns 1");
        // The ability deals psychic damage, so its profile has to be in the configuration. With
        // these values the 7 damage arrives in full.
        Battle.Configuration.Damage.DamageProfiles.Add(DamageProfileType.Psychic, new(DamageProfileType.Psychic, 0, null));
        var unit = AddFriend(4, 8, With(TriggeredAbilityType.FuryOfTheAncients) + _swift);
        var (alone, first, second) = (AddEnemy(4, 5), AddEnemy(4, 3), AddEnemy(4, 2));
        Battle.Move(unit, 4, 4);
        Assert.Equal((100, 93, 93), (alone.Health, first.Health, second.Health));
        // The effect is looked for on the second enemy, the one at the far end of the strike, and
        // must be missing on the enemy that was passed over.
        Assert.Equal((false, true), (alone.Has(EffectType.FuryOfTheAncients), second.Has(EffectType.FuryOfTheAncients)));
    }

    /// <summary>
    /// There are two ways to poison a tile: leaving it, and ending a turn on it without having
    /// moved.
    /// </summary>
    [Fact]
    public void PoisonMarksTheWay()
    {
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.RadSaturation));
        AddFriend(0, 0);
        AddEnemy(8, 8);
        Battle.Move(unit, 4, 5);
        Assert.Equal((true, false), (HasEffect(4, 4, EffectType.Contaminated), HasEffect(4, 5, EffectType.Contaminated)));
        // The unit moved this turn, so ending it leaves the tile it arrived on clean.
        Battle.EndTurn(Battle.You);
        Assert.False(HasEffect(4, 5, EffectType.Contaminated));
        // This brings the battle round to the unit's next turn, which it spends standing still;
        // when that turn ends, its own tile is poisoned.
        Battle.EndTurn(Battle.Foe);
        Battle.EndTurn(Battle.You);
        Assert.True(HasEffect(4, 5, EffectType.Contaminated));
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void AWalkGivesSpirit(int steps, bool expected)
    {
        // None of these constants is a distance. The threshold of two steps comes from the ability
        // itself, so changing the configuration does not move it.
        Configure(TriggeredAbilityType.BashorEad, "extraDmg 1 1, extraHit 1, extraHits 1, dmgPct 1");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.BashorEad));
        AddEnemy(8, 8);
        Battle.Move(unit, 4, 4 + steps);
        Assert.Equal(expected, unit.Has(EffectType.BashorEad));
    }

    [Fact]
    public void AStrikeFromAboveStartsOffTheBoard()
    {
        Configure(TriggeredAbilityType.FlarretsStrike, "chance 0");
        // FullThrottle can kill a moving unit, as the first test shows with chance 100. Zero rules
        // that out, so the landing is decided by the move alone.
        Configure(TriggeredAbilityType.FullThrottle, "movement 3, chance 0");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.FlarretsStrike) + _swift);
        AddFriend(0, 0);
        AddEnemy(8, 8);
        Battle.Start();
        // The piece was placed on 4/4, but starting the battle takes it off the board. From then
        // on its tile must not be used to find it.
        Assert.Null(Battle.Tile(4, 4).GetUnit(Battle.State));
        // Movable tiles are still offered while the unit has no tile, and one right beside the
        // enemy is among them.
        Assert.Contains(Battle.Tile(8, 7), Battle.Runner.BattleQuery.GetMovableTilesFor(unit.Entity));
        // An ordinary move serves as the landing: it puts the unit on the tile and removes the
        // waiting effect.
        Battle.Move(unit, 4, 7);
        Assert.Equal(unit.Entity, Battle.Tile(4, 7).GetUnit(Battle.State));
        Assert.False(unit.Has(EffectType.FlarretsStrike_TeleportingIn));
    }

    [Fact]
    public void WhoeverStaysAwayUntilTheTurnIsOverLandsSomewhere()
    {
        Configure(TriggeredAbilityType.FlarretsStrike, "chance 0");
        Configure(TriggeredAbilityType.FullThrottle, "movement 3, chance 0");
        Configure(ActiveAbilityType.PraxillaImperatives, "extraArmor 3");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.FlarretsStrike) + With(ActiveAbilityType.PraxillaImperatives) + _swift);
        AddFriend(0, 0);
        AddEnemy(8, 8);
        Battle.Start();
        // The unit spends its turn on an ability used on itself instead of landing, so it is still
        // away when the round ends.
        Battle.Use(unit, ActiveAbilityType.PraxillaImperatives, unit);
        Battle.EndRound();
        // No particular tile is expected. What counts is that the unit has one again and is no
        // longer waiting.
        Assert.NotNull(unit.Entity.GetMainTile(Battle.State));
        Assert.False(unit.Has(EffectType.FlarretsStrike_TeleportingIn));
    }

    [Fact]
    public void APriestHealsTheLivingWhereItStops()
    {
        // At level 2 the second value, 8, applies to both constants.
        Configure(TriggeredAbilityType.CrimsonPriest, "hpToHeal 5 8, maxHpToHeal 5 8");
        var priest = AddFriend(4, 1, With(TriggeredAbilityType.CrimsonPriest, level: 2));
        // One friend for each case: a living one beside the stopping place, a machine beside it,
        // and a living one three tiles off. After 20 damage the first goes from 80 to 88; the
        // other two stay at 80.
        Piece[] friends = [AddFriend(4, 5), AddFriend(5, 4, With(UnitTrait.Mechanical)), AddFriend(4, 7)];
        var enemy = AddEnemy(8, 8);
        foreach (var friend in friends) Battle.Strike(enemy, friend, 20);
        Battle.Move(priest, 4, 4);
        Assert.Equal([88, 80, 80], friends.Select(friend => friend.Health));
    }

    [Fact]
    public void AnArrayRepairsAMachineWhereItStops()
    {
        Configure(TriggeredAbilityType.FabricatorClawArray, "hpToRepair 5 8");
        var unit = AddFriend(4, 1, With(TriggeredAbilityType.FabricatorClawArray, level: 2));
        // The first machine stays unhurt, the second is hurt, and the third piece is hurt but is
        // no machine. All three stand beside the stopping place, so distance does not explain the
        // different results.
        Piece[] machines = [AddFriend(4, 5, With(UnitTrait.Mechanical)), AddFriend(5, 4, With(UnitTrait.Mechanical)), AddFriend(3, 4)];
        var enemy = AddEnemy(8, 8);
        foreach (var hurt in machines[1..]) Battle.Strike(enemy, hurt, 20);
        Battle.Move(unit, 4, 4);
        // The repair goes to the machine that needs it, 80 + 8 = 88, and is not spent on the one
        // at full health.
        Assert.Equal([100, 88, 80], machines.Select(machine => machine.Health));
    }

    // Turns

    [Theory]
    [InlineData(2, 100)]
    [InlineData(3, 93)]
    public void APurgeNeedsEnoughVengeance(int level, int health)
    {
        // Level 2 is below the required 3 and nothing happens. Level 3 meets it, and both enemies
        // lose 7, the distant one on 8/8 included.
        Configure(TriggeredAbilityType.PreCalibratedPurgeSolution, Strong + ", effectLevel 3");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.PreCalibratedPurgeSolution));
        Piece[] enemies = [AddEnemy(4, 5), AddEnemy(8, 8)];
        AddVengeance(unit, level);
        Battle.EndRound();
        Assert.All(enemies, enemy => Assert.Equal(health, enemy.Health));
        // The purge asks for vengeance without using it up, so the level is the same afterwards.
        Assert.Equal(level, Level(unit, EffectType.MachineVengeance));
    }

    [Theory]
    [InlineData(4, 0, 2, 5)]
    [InlineData(7, 1, 0, 3)]
    public void ADroneIsTakenApartForTheVengeanceOfMachines(int row, int drones, int ownLevel, int otherLevel)
    {
        // At level 2 a reclaimed drone is worth 2 levels. Health and damage are zero to keep the
        // ability's other results out of the numbers.
        Configure(TriggeredAbilityType.PriorityReclamation, "unitId Drone, effectLevel 1 2, hp 0 0, dmg 0 0");
        Battle.Define("Drone");
        var unit = AddFriend(4, 3, With(TriggeredAbilityType.PriorityReclamation, 2, UnitTrait.Mechanical));
        var (other, alive) = (AddFriend(0, 0, With(UnitTrait.Mechanical)), AddFriend(0, 2));
        Battle.Add("Drone", Battle.You, 4, row);
        AddEnemy(8, 8);
        AddVengeance(other, 3);
        Battle.EndTurn(Battle.You);
        // A drone on row 4 is next to the unit and is consumed: the unit gets 2 and the other
        // machine goes from 3 to 5, though it is far away. On row 7 the drone is out of reach and
        // everything stays as it was. The piece that is no machine gets nothing in either case.
        Assert.Equal((drones, ownLevel, otherLevel, 0), (
            CountUnits("Drone"), Level(unit, EffectType.MachineVengeance), Level(other, EffectType.MachineVengeance), Level(alive, EffectType.MachineVengeance)));
    }

    /// <summary>Its own side may take drones apart, or hit one by mistake.</summary>
    [Theory, InlineData(true, 92), InlineData(false, 100)]
    public void ADroneThatEnemiesDestroyHurtsItsMaster(bool isEnemy, int health)
    {
        Configure(TriggeredAbilityType.PriorityReclamation, "unitId Drone, effectLevel 1 2, hp 5 8, dmgReductionPct 0 0");
        Battle.Define("Drone");
        var master = AddFriend(4, 3, With(TriggeredAbilityType.PriorityReclamation, 2, UnitTrait.Mechanical));
        var (friend, enemy, drone) = (AddFriend(0, 2), AddEnemy(8, 8), Battle.Add("Drone", Battle.You, 0, 0));
        // The drone has at most 100 health here, so 200 destroys it whoever strikes. What differs
        // is the side of the striker: an enemy costs the master 8 health at level 2, a friend
        // costs nothing.
        Hit(isEnemy ? enemy : friend, drone, 200);
        Assert.Equal((false, health), (drone.IsAlive, master.Health));
    }

    [Theory]
    [InlineData(0, 50)]
    [InlineData(2, 50 + 2 * 8)]
    public void VengeanceRepairsMachinesLater(int level, int health)
    {
        // The repair is 8 for each level of vengeance at ability level 2, so two levels give 16
        // and bring the unit from 50 to 66.
        Configure(TriggeredAbilityType.SelfRepairMechanism, "hpToRepair 5 8, nrOfRounds 2");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.SelfRepairMechanism, 2, UnitTrait.Mechanical));
        var enemy = AddEnemy(8, 8);
        Battle.Strike(enemy, unit, 50);
        // For level 0 the effect is left out altogether instead of being added with a level of
        // zero.
        if (level > 0) AddVengeance(unit, level);
        Battle.EndRound();
        // Nothing is repaired during the first round. With nrOfRounds at 2 the repair comes when
        // the unit's second turn ends.
        Assert.Equal(50, unit.Health);
        Battle.EndTurn(Battle.You);
        Assert.Equal(health, unit.Health);
    }

    [Theory]
    [InlineData(false, "4/4")]
    [InlineData(true, "4/7")]
    public void DronesComeAndARowIsSpoilt(bool standsInPoison, string spoilt)
    {
        Configure(TriggeredAbilityType.RadZoneCorps, Strong + ", unitId Drone, nrOfSummons 1 3");
        Battle.Define("Drone");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.RadZoneCorps, level: 2));
        // Two enemies share row 7 and one stands on row 1, which makes row 7 the fuller one and
        // 4/7 a tile to be spoilt.
        AddEnemy(3, 7);
        AddEnemy(4, 7);
        AddEnemy(1, 1);
        // Nine turns keep the poison in place past the end of this turn, so the ability finds its
        // own tile already spoilt and turns to the enemies' row.
        if (standsInPoison) AddEffect(EffectType.Contaminated, unit, Battle.Tile(4, 4), turns: 9);
        Battle.EndTurn(Battle.You);
        Assert.Equal(3, CountUnits("Drone"));
        // All three drones, the number for level 2, arrive on the last row of the board.
        Assert.All(DSL.WithEntityId("Drone").Select(), drone => Assert.Equal(Battle.Size - 1, drone.GetMainTile(Battle.State)!.GetCoordinates().Row));
        // Tile 4/4 is poisoned in both cases, once by the ability and once by the setup above. It
        // is 4/7 that tells the two cases apart.
        Assert.Equal((spoilt == "4/4" || standsInPoison, spoilt == "4/7"), (HasEffect(4, 4, EffectType.Contaminated), HasEffect(4, 7, EffectType.Contaminated)));
    }

    [Fact]
    public void WeakenedArmourLetsPoisonIn()
    {
        Configure(TriggeredAbilityType.RadZoneCorps, Strong + ", unitId Drone, nrOfSummons 0");
        Battle.Define("Drone");
        AddFriend(4, 4, With(TriggeredAbilityType.RadZoneCorps));
        var (weak, strong) = (AddEnemy(4, 7), AddEnemy(0, 0));
        // Both enemies are plain pieces apart from this modifier, so it decides who is hurt. The
        // loss is still the configured 7; two points of negative armour do not add to it.
        Battle.Run(DSL.AddStaticStatModifierEffectToOwner(EffectType.AdaptiveToxins, StatType.FixedArmor, DSL.Direct(-2)), weak);
        Battle.EndRound();
        Assert.Equal((93, 100), (weak.Health, strong.Health));
    }

    /// <summary>The third turn of a player is the first one of the cycle.</summary>
    [Fact]
    public void BlessingsTakeTurns()
    {
        Configure(TriggeredAbilityType.SereneUnifier, "extraDmg 3 5, extraMovement 1, range 3, dmgReductionPct 10 20");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.SereneUnifier, level: 2));
        // The first three are one, three and two tiles away and within range 3, whatever their
        // faction. The last one, on 0/0, is too far and keeps its plain values all along.
        Piece[] others = [AddFriend(4, 5), AddFriend(4, 7, Of(UnitFaction.Vuo)), AddFriend(4, 2), AddFriend(0, 0, Of(UnitFaction.Vuo))];
        AddEnemy(8, 8);
        Battle.Start();
        // Six turns go through the cycle of three twice, which shows that it starts again.
        for (var turn = 1; turn <= 6; turn++)
        {
            // Turns 3 and 6 give 5 extra damage at level 2 (10 to 15), turns 2 and 5 one more
            // movement (3 to 4). The arrays follow the order of Everybody, with the unit itself
            // first.
            int[] damage = turn % 3 == 0 ? [15, 15, 15, 10, 10] : [10, 10, 10, 10, 10], movement = turn % 3 == 2 ? [4, 4, 4, 3, 3] : [3, 3, 3, 3, 3];
            Assert.Equal(damage, Everybody().Select(friend => friend.Damage));
            Assert.Equal(movement, Everybody().Select(friend => friend.Movement));
            Assert.Equal(turn % 3 == 1, others[0].Has(EffectType.SereneUnifierSenseOfStone));
            Battle.EndRound();
        }

        IEnumerable<Piece> Everybody() => [unit, .. others];
    }

    [Theory]
    [InlineData(0, 50 + 5)]
    [InlineData(3, 47 + 8)]
    [InlineData(20, 30 + 9)]
    public void TimeHealsMoreAfterAHit(int hit, int health)
    {
        // The heal is 5 plus the damage taken since the last one, up to 9: no hit gives 5, a hit
        // of 3 gives 8, and a hit of 20 would give 25 but stops at 9.
        Configure(TriggeredAbilityType.TimeFlux, "hpToHeal 5, maxHpToHeal 9");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.TimeFlux));
        var enemy = AddEnemy(8, 8);
        Battle.Strike(enemy, unit, 50);
        Battle.EndRound();
        // The strike of 50 already caused a heal. Its amount is taken off again at the end, so the
        // expected values can be counted from 50.
        var healed = unit.Health - 50;
        Battle.EndTurn(Battle.You);
        // The hit falls in the enemy's turn, before the end of that turn brings the unit's next
        // heal.
        if (hit > 0) Battle.Strike(enemy, unit, hit);
        Battle.EndTurn(Battle.Foe);
        Assert.Equal(health, unit.Health - healed);
    }

    [Fact]
    public void MetalMendsItself()
    {
        Configure(TriggeredAbilityType.MendingMetalRepair, "hpPct 10");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.MendingMetalRepair, 1, UnitTrait.Mechanical));
        Battle.Strike(AddEnemy(8, 8), unit, 15);
        // Starting at 85, the unit gains 10 per round: first 95, then 100 because health does not
        // pass its maximum, and then nothing more.
        foreach (var health in new[] { 95, 100, 100 })
        {
            Battle.EndRound();
            Assert.Equal(health, unit.Health);
        }
    }

    [Fact]
    public void AMarchRepairsThoseBesideIt()
    {
        Configure(TriggeredAbilityType.RelentlessMarch, "hpToRepair 5, range 1");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.RelentlessMarch));
        Piece[] others = [AddFriend(4, 5, With(UnitTrait.Mechanical)), AddFriend(4, 3, With(UnitTrait.Mechanical, UnitTrait.Stationary, UnitTrait.NPC))];
        var enemy = AddEnemy(8, 8);
        foreach (var other in others) Battle.Strike(enemy, other, 20);
        Battle.EndRound();
        // Both are repaired by 5, but the stationary one does not receive the effect.
        Assert.Equal([(85, true), (85, false)], others.Select(other => (other.Health, other.Has(EffectType.RelentlessMarch_Effect))));
        Battle.Run(DSL.TriggerAbility(DSL.Owner, TriggeredAbilityType.RelentlessMarch), unit);
        // Triggering the ability again repairs the one without the effect to 90, while the one
        // that carries it stays at 85.
        Assert.Equal([85, 90], others.Select(other => other.Health));
    }

    [Fact]
    public void TheShroudHidesFriendsBesideIt()
    {
        Configure(TriggeredAbilityType.Nightshroud, "dmgReduction 1 1, dmgPctReduction 1, dmgReductionPct 1 1");
        AddFriend(4, 4, With(TriggeredAbilityType.Nightshroud));
        // The infiltrator stands as near as the first friend, so its different result comes from
        // its trait. The third friend, three tiles away, is out of reach.
        var (near, infiltrator, far) = (AddFriend(4, 5), AddFriend(4, 3, With(UnitTrait.Infiltrate)), AddFriend(4, 7));
        AddEnemy(8, 8);
        Battle.EndRound();
        Assert.Equal([true, true, false], new[] { near, infiltrator, far }.Select(friend => friend.Has(EffectType.Nightshroud_DmgReduction)));
        // A friend that already has the Infiltrate trait gets the damage reduction but not the
        // added infiltrate effect.
        Assert.Equal([true, false, false], new[] { near, infiltrator, far }.Select(friend => friend.Has(EffectType.Infiltrate_UnitEffect)));
    }

    [Fact]
    public void PresentsAreReadySoonerWhenSomebodyFalls()
    {
        Configure(ActiveAbilityType.ExplosivePresents, "cooldownTurns 5, initialCooldownTurns 5");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.ExplosivePresents_Cooldown) + With(ActiveAbilityType.ExplosivePresents));
        var (friend, enemy) = (AddFriend(0, 0), AddEnemy(4, 8));
        // A second enemy stays on the board, so the other side still has a unit after the first
        // one falls.
        AddEnemy(8, 8);
        Battle.Start();
        var before = Cooldown();
        Battle.Strike(enemy, friend, 100);
        Battle.Strike(unit, enemy, 100);
        // One friend and one enemy have fallen, and the two deaths together take two turns off.
        // Losses on both sides count.
        Assert.Equal(before - 2, Cooldown());

        // Reads the component anew on each call, since the number is compared before and after the
        // deaths.
        int? Cooldown() => unit.Entity.GetComponent<ActiveAbilityComponent>().GetOrNull(ActiveAbilityType.ExplosivePresents)!.RemainingCooldownTurns;
    }

    /// <param name="damage">On both enemies beside it together.</param>
    [Theory]
    [InlineData(TriggeredAbilityType.DestroyerHive, false, 7)]
    [InlineData(TriggeredAbilityType.MartialApotheosis, false, 7)]
    [InlineData(TriggeredAbilityType.LethalMiasma, false, 14)]
    [InlineData(TriggeredAbilityType.LivingLightning, true, 7)]
    public void SomeHurtThoseBesideThem(TriggeredAbilityType ability, bool moves, int damage)
    {
        Configure(ability, Strong + ", damageProfile Physical");
        Battle.Configuration.Damage.DamageProfiles.Add(DamageProfileType.Physical, new(DamageProfileType.Physical, 0, null));
        var unit = AddFriend(4, moves ? 1 : 4, With(ability));
        // Two enemies are beside 4/4, where the unit stands or arrives, and the third is too far
        // away to be touched.
        Piece[] enemies = [AddEnemy(4, 5), AddEnemy(5, 4), AddEnemy(4, 7)];
        Battle.Start();
        if (moves) Battle.Move(unit, 4, 4);
        // The losses of the two neighbours are added up because a single strike may fall on
        // either: 7 means one was hit, 14 that both were.
        Assert.Equal((damage, 100), (200 - enemies[0].Health - enemies[1].Health, enemies[2].Health));
    }

    /// <summary>Not in its first round.</summary>
    [Fact]
    public void AnAggressorAttacksAfterItsAbilities()
    {
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.HyperAggression));
        var enemy = AddEnemy(4, 5);
        // The numbers are the enemy's health in the first and second round. The same event brings
        // no attack at first and one of 10 damage a round later.
        foreach (var health in new[] { 100, 90 })
        {
            Raise(EventTriggerType.UnitActiveAbility, unit, enemy, ActiveAbilityType.HereWeCome);
            Assert.Equal(health, enemy.Health);
            Battle.EndRound();
        }
    }

    // While others are near

    [Fact]
    public void AVigilReachesFurtherOnceAFriendHasUsedAnAbility()
    {
        Configure(TriggeredAbilityType.StandVigil, "range 3, extraArmor 2 4, extraDmg 0 0");
        AddFriend(4, 4, With(TriggeredAbilityType.StandVigil, level: 2));
        // The near friend is one tile away and the far one three. At the start the vigil covers
        // just the near one, with 4 armour at level 2.
        var (near, far) = (AddFriend(4, 5, Of(UnitFaction.Aurvane)), AddFriend(4, 7, Of(UnitFaction.Umbrathi)));
        var enemy = AddEnemy(8, 8);
        Battle.Start();
        Assert.Equal((4, 0), Armour());
        // Neither an ability used by the Umbrathi unit three tiles away nor a normal attack by the
        // neighbour widens the vigil.
        Raise(EventTriggerType.UnitPostAbility, far, enemy, ActiveAbilityType.HereWeCome);
        Raise(EventTriggerType.UnitPostAbility, near, enemy, ActiveAbilityType.Brem_NormalAttack);
        Assert.Equal((4, 0), Armour());
        Raise(EventTriggerType.UnitPostAbility, near, enemy, ActiveAbilityType.HereWeCome);
        Assert.Equal((4, 4), Armour());
        // The wider reach ends with the round, and the far friend loses its armour again.
        Battle.EndRound();
        Assert.Equal((4, 0), Armour());

        (int, int) Armour() => (near.Stat(StatType.FixedArmor), far.Stat(StatType.FixedArmor));
    }

    [Fact]
    public void ACommandersFriendsFightBetter()
    {
        Configure(TriggeredAbilityType.PathOfCommand, "range 2, extraCritChance 10 20, extraDmg 1 2, extraDmg_2 3 5");
        AddFriend(4, 4, With(TriggeredAbilityType.PathOfCommand, level: 2) + Of(UnitFaction.Vuo));
        Piece[] friends =
        [
            AddFriend(4, 5, Of(UnitFaction.Vuo) + (unit => unit.CritChance = 5)), AddFriend(4, 6, Of(UnitFaction.Umbrathi)), AddFriend(4, 7, Of(UnitFaction.Vuo)),
        ];
        Battle.Start();
        // At level 2 the Vuo neighbour has 10 + 2 + 5 = 17, while the Umbrathi unit gets the
        // general 2 and has 12. The third is also Vuo but stands three tiles away, beyond range 2,
        // and keeps 10.
        Assert.Equal([17, 12, 10], friends.Select(friend => friend.Damage));
        // The neighbour's 25 is its own 5 plus the 20 for level 2.
        Assert.Equal([25, 0, 0], friends.Select(friend => friend.Stat(StatType.CriticalChance)));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ANetAnswersAtOnceWhenItComesInAnEnemyTurn(bool isEnemyTurn)
    {
        Configure(TriggeredAbilityType.TanglithNet, Strong);
        var unit = AddFriend(4, 4);
        AddEnemy(8, 8);
        Battle.Start();
        if (isEnemyTurn) Battle.EndTurn(Battle.You);
        // The ability is added in the middle of the battle and then evaluated with AbilityInit by
        // hand, so the moment it arrives is under the test's control.
        Battle.Runner.OperationProcessor.AddTriggeredAbility(unit.Entity, TriggeredAbilityType.TanglithNet, new(1));
        Battle.Runner.OperationProcessor.EvaluateAbilities(unit.Entity, unit.Entity, unit.Entity, EventTriggerType.AbilityInit, null);
        Assert.Equal(isEnemyTurn, unit.Has(EffectType.TanglithNet_CounterAttack));
    }

    [Fact]
    public void ASwarmStrikesLessOftenWhenMembersAreGone()
    {
        // Four members share 100 health, so each stands for 25, and each one lost takes away one
        // hit.
        var unit = AddFriend(4, 4, With(UnitTrait.Swarm) + (configuration => configuration.NumberOfMembers = 4));
        var enemy = AddEnemy(8, 8);
        Battle.Start();
        Assert.Equal(0, unit.Stat(StatType.ExtraHits));
        // Two hits of 25 leave 50 health and two members, hence -2.
        Battle.Strike(enemy, unit, 25, hits: 2);
        Assert.Equal(-2, unit.Stat(StatType.ExtraHits));
        Battle.Strike(enemy, unit, 25);
        Assert.Equal(-3, unit.Stat(StatType.ExtraHits));
        // The stat follows health in both directions: healing 75 brings all four members back and
        // the penalty disappears.
        Battle.Run(DSL.Heal(DSL.Owner, DSL.Owner, DSL.Direct(75), new() { Scope = HealScope.Unit }), unit);
        Assert.Equal(0, unit.Stat(StatType.ExtraHits));
    }

    [Fact]
    public void ADaemonBlocksAsWellAsItFights()
    {
        // A certain block removes half of the defender's own attack value. With 10 attack it stops
        // 5 of a hit of 10, which leaves 95 health.
        Configure(TriggeredAbilityType.Daemon, "blockChance 100, blockDmgPct 50");
        var unit = AddFriend(4, 4, With(UnitTrait.Daemon));
        var enemy = AddEnemy(4, 5);
        Hit(enemy, unit);
        Assert.Equal(95, unit.Health);
        // Attack rises to 16, so the block now stops 8 and the same hit costs 2.
        Battle.Run(DSL.AddStaticStatModifierEffectToOwner(EffectType.HeadClaimer_ExtraDamage, StatType.Attack, DSL.Direct(6)), unit);
        Settle();
        Hit(enemy, unit);
        Assert.Equal(95 - 2, unit.Health);
    }

    [Fact]
    public void AFastStartEndsWithTheFirstAttack()
    {
        Configure(TriggeredAbilityType.RapidAssault, "extraDmgPct 50");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.RapidAssault));
        var enemy = AddEnemy(4, 5);
        Battle.EndRound();
        Assert.Equal((4, true), (unit.Movement, unit.Has(EffectType.RapidAssault_ExtraDamage)));
        Hit(unit, enemy);
        // The attack ends the extra movement at once, but the extra damage stays until the turn is
        // over.
        Assert.Equal((3, true), (unit.Movement, unit.Has(EffectType.RapidAssault_ExtraDamage)));
        Battle.EndTurn(Battle.You);
        Assert.False(unit.Has(EffectType.RapidAssault_ExtraDamage));
    }

    [Fact]
    public void InstinctSeesOnlyTheNearestEnemies()
    {
        var unit = AddFriend(4, 4, With(UnitTrait.InstinctiveBehaviour));
        // Both enemies are in the same column, two and three tiles away, so just one of them is
        // the nearest.
        var (near, far) = (AddEnemy(4, 6), AddEnemy(4, 7));
        var brain = AddFriend(0, 4, With(UnitTrait.Synapse) + _swift);
        Battle.Start();
        Battle.EndRound();
        Assert.Equal([near.Id], unit.Entity.GetOnlyTargets());
        Battle.Move(near, 4, 8);
        // The list follows positions during play: once the nearer enemy has stepped back to 4/8,
        // the one on 4/7 takes its place.
        Assert.Equal([far.Id], unit.Entity.GetOnlyTargets());
        // Beside a Synapse unit the restriction is lifted. An empty list stands for no
        // restriction, not for having no targets.
        Battle.Move(brain, 3, 4);
        Assert.Empty(unit.Entity.GetOnlyTargets());
    }

    [Fact]
    public void FireHurtsThoseWhoseTurnItIs()
    {
        Configure(TriggeredAbilityType.EnvFireTileDamage, "hpPct 10");
        Piece[] units = [AddFriend(4, 4), AddFriend(4, 5, With(UnitTrait.Immune)), AddEnemy(4, 6), AddFriend(4, 7)];
        Battle.Start();
        // The fire is laid after the battle has started, so the first friend is not burnt in its
        // opening turn. The fourth unit gets no fire and serves as a comparison.
        foreach (var unit in units[..3]) Battle.AddEffect(unit.Entity.GetMainTile(Battle.State)!, EffectType.Fire, turns: 9);
        Battle.EndTurn(Battle.You);
        // Ending one side's turn burns the other side, whose turn begins: first the enemy, and the
        // first friend after the next change. The immune friend stands in fire and loses nothing.
        Assert.Equal([100, 100, 90, 100], units.Select(unit => unit.Health));
        Battle.EndTurn(Battle.Foe);
        Assert.Equal([90, 100, 90, 100], units.Select(unit => unit.Health));
    }
}
