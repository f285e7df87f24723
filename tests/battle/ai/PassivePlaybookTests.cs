/*
 * Checks the worth that single playbooks give to a place or an attack, on a board whose
 * neighbourhood around (4, 4) is known exactly. The constructor arranges and starts the battle,
 * and xUnit makes a new instance for each test case, so changes made by one case do not reach
 * another. Most tests load a playbook by its type, hand it a hypothetical movement or attack of
 * the unit at (1, 1) together with weights parsed from text, and compare the result. Because
 * weights are given in the test, an expected number can be read as a count of neighbours times a
 * weight.
 */
using KalnBattle.AI;

namespace KalnBattle.Tests;

/// <summary>What passive abilities make of places and attacks. All numbers of the abilities are 1, and their units are called "1".</summary>
public class PassivePlaybookTests
{
    private readonly Battle _battle = new();
    /// <summary>
    /// The one whose choices are judged. It usually stays at (1, 1) while a case names another tile
    /// as its position, so playbooks that ask whether it has moved see a difference between the
    /// two.
    /// </summary>
    private readonly Piece _unit;

    /// <summary>
    /// Around (4, 4) stand a damaged machine and a damaged Chaos archer, both decoys, and a supply crate, friends of the unit at (1, 1); and an
    /// enemy archer and an explosive. Another enemy is alone at (7, 7).
    /// </summary>
    public PassivePlaybookTests()
    {
        _battle.LetComputerPlay(Battle.You);
        _unit = _battle.Add(Battle.You, 1, 1);
        // Faction and passive abilities are set on this piece alone, so a playbook that looks for
        // one of them among the neighbours finds it once: Harmonize with a weight of 10 gives 10,
        // not 30.
        var machine = _battle.Add(Battle.You, 4, 3, unit =>
        {
            unit.Traits.AddRange([UnitTrait.Mechanical, UnitTrait.Decoy]);
            unit.Faction = nameof(UnitFaction.Umbrathi);
            unit.PassiveAbilities = [TriggeredAbilityType.Harmonize, TriggeredAbilityType.VengeanceForTheSerathon];
        });
        var archer = _battle.Add(Battle.You, 3, 4, unit =>
        {
            unit.Traits.AddRange([UnitTrait.Chaos, UnitTrait.Decoy]);
            MakeArcher(unit);
        });
        var enemy = _battle.Add(Battle.Foe, 5, 4, MakeArcher);
        _battle.Add(Battle.Foe, 4, 5, unit => unit.Traits.AddRange([UnitTrait.Object, UnitTrait.Explodes]));
        _battle.Add(Battle.Foe, 7, 7);
        _battle.ConfigureAbilities();
        // The tile is asked for only after the other neighbours are placed, so the crate cannot
        // land on one of them. It fills the fifth neighbouring tile and leaves one free, which is
        // why TwyrraOstelle expects 10 for a single free hex and 1 for the summon.
        var free = _battle.Runner.BattleQuery.GetFreeAdjacentTiles(_battle.Tile(4, 4))[0].TileToPosition();
        _battle.Add("1", Battle.You, free.Column, free.Row);
        _battle.Start();
        // Damage is dealt once the battle runs. Only these two friends are hurt, and the crate
        // stays whole; CrimsonPriest depends on that, with two non-mechanical friends at 10 and
        // one damaged among them at 1, which makes 21.
        _battle.Strike(enemy, machine, 20);
        _battle.Strike(enemy, archer, 20);
    }

    private static void MakeArcher(UnitConfiguration unit) => unit.Weapons = [new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 3 }];

    /// <summary>
    /// Reads pairs such as "A=10 B=1", separated by blanks. Empty pieces are dropped, so a text
    /// without pairs gives an empty config instead of failing on the missing number.
    /// </summary>
    private static UtilityConfig Weights(string weights)
    {
        UtilityConfig config = [];
        foreach (var weight in weights.Split(' ', StringSplitOptions.RemoveEmptyEntries)) config.Add(weight.Split('=')[0], int.Parse(weight.Split('=')[1]));
        return config;
    }

    /// <summary>
    /// Where a row has two weights, 10 and 1, the digits of the sum tell the two counts apart.
    /// HatefulAssault gets 11 from the archer at 10 and the other enemy at 1; LegacyOfCombat gets
    /// 20 from the same two enemies at 10 each.
    /// </summary>
    [Theory]
    [InlineData(TriggeredAbilityType.DrawFire, "DRAWFIRE_AdjacentFriend=10", 30)]
    [InlineData(TriggeredAbilityType.DrawFire, "", 0)]
    [InlineData(TriggeredAbilityType.Vastreel, "VASTREEL_AdjacentUBFriend=10", 10)]
    [InlineData(TriggeredAbilityType.TaintedMedivark, "TAINTEDMEDIVARK_AdjacentChaosFriend=10", 10)]
    [InlineData(TriggeredAbilityType.ExplosiveMaladies, "EXPLOSIBEMALADIES_AdjacentRangedFriend=10 EXPLOSIBEMALADIES_AdjacentChoasMeleeFriend=1", 20)]
    [InlineData(TriggeredAbilityType.FabricatorClawArray, "FABRICATORCLAWARRAY_AdjacentFriend=10", 10)]
    [InlineData(TriggeredAbilityType.SpiritualLeader, "SPIRITUALLDEADER_AdjacentDecoy=10", 10)]
    [InlineData(TriggeredAbilityType.HatefulAssault, "HATEFULASSAULT_AdjacentEnemyRanged=10 HATEFULASSAULT_AdjacentEnemyDefault=1", 11)]
    [InlineData(TriggeredAbilityType.LivingLightning, "LIVINGLIGHTNING_AdjacentEnemy=10", 10)]
    [InlineData(TriggeredAbilityType.UnbridledCarnage, "UNBRIDLEDCARNAGE_AdjacentExplosive=10", 10)]
    [InlineData(TriggeredAbilityType.LegacyOfCombat, "LegacyOfCombat_LikesAdjacentEnemies=10", 20)]
    [InlineData(TriggeredAbilityType.CrimsonPriest, "CrimsonPriest_AdjacentNonMechanicalFriend=10 CrimsonPriest_AdjacentDamagedNonMechanicalFriend=1", 21)]
    [InlineData(TriggeredAbilityType.PriorityReclamation, "PRIORITYRECLAMATION_LikesAdjacentCrate=10", 10)]
    [InlineData(TriggeredAbilityType.PreCalibratedPurgeSolution, "HestovarTrimmet_AdjacentRiggomant=10", 10)]
    [InlineData(TriggeredAbilityType.VengeanceForTheSerathon, "VengeanceForTheSerathon_LikesAdjacentMechanical=10", 10)]
    [InlineData(TriggeredAbilityType.FirstAmongTraitors, "FIRSTAMONGTRAITORS_SurroundingChaosFriend=10", 10)]
    [InlineData(TriggeredAbilityType.HelveriBanner, "HelveriBanner_NearbyFriend=10", 30)]
    [InlineData(TriggeredAbilityType.SereneUnifier, "", 303)]
    [InlineData(TriggeredAbilityType.DaUpheevin, "", 80)] // the crate looks like what it summons
    [InlineData(TriggeredAbilityType.TwyrraOstelle, "TWYRRAOSTELLE_FreeAdjacentHex=10 TWYRRAOSTELLE_AdjacentAliveSummon=1", 11)]
    [InlineData(TriggeredAbilityType.BashorEad, "", 1)]
    [InlineData(TriggeredAbilityType.BladeSpin, "BLADESPIN_LikesAdjacentEnemy=10 BLADESPIN_LikesAdjacentEnemyInDarknessAdditionally=1", 21)]
    [InlineData(TriggeredAbilityType.BurnedByLightAbility, "BURNEDBYLIGHT_LikeDarkness=10", 0)]
    [InlineData(TriggeredAbilityType.Harmonize, "HARMONIZE_HasAdjacentHarmonizeFriend=10", 10)]
    [InlineData(TriggeredAbilityType.EggLayer, "EGGLAYER_DislikeStaying=10", 0)]
    [InlineData(TriggeredAbilityType.CloudOfFlies, "CloudOfFlies_LikesContamination=10", 10)]
    public void PlacesAreWorthWhatTheAbilityFindsThere(TriggeredAbilityType type, string weights, int expected)
    {
        // Both effects are there for all rows. The contamination lies on the judged place itself
        // and gives CloudOfFlies its 10. The darkness lies under the enemy archer, so BladeSpin
        // adds 1 to its 20, while BurnedByLightAbility, which is asked about (4, 4), gets 0.
        _battle.AddEffect(_battle.Tile(4, 4), EffectType.Contaminated);
        _battle.AddEffect(_battle.Tile(5, 4), EffectType.Darkness);
        var place = new UtilityMovementCase(_unit.Entity, _battle.Tile(4, 4), null, null, null);
        Assert.Equal(expected, _battle.Runner.PlaybookDatabase.LoadPlaybook(type)!.CalculateMovementUtility(place, Weights(weights)));
    }

    /// <summary>Of the enemy at (5, 4), by a normal attack.</summary>
    [Theory]
    [InlineData(TriggeredAbilityType.ElectroShock, "ElectroShock_TargetHasAdjacentEnemy=10", 4, 4, 0)] // friends of the attacker only
    [InlineData(TriggeredAbilityType.FireOfAbsolution, "FIREOFABSOLUTION_AdjacentFriend=10 FIREOFABSOLUTION_AdjacentEnemy=1", 4, 4, 20)]
    [InlineData(TriggeredAbilityType.SuppressiveFire, "SUPPRESSIVEFIRE_TargetWithOverwatch=10", 2, 4, 10)]
    [InlineData(TriggeredAbilityType.SuppressiveFire, "SUPPRESSIVEFIRE_TargetWithOverwatch=10", 4, 4, 0)]
    [InlineData(TriggeredAbilityType.Neuroparasite, "", 4, 4, 1)]
    [InlineData(TriggeredAbilityType.Shotsquall, "SHOTSQUALL_AdjacentEnemies=10", 4, 4, 0)] // has no ranged weapon
    [InlineData(TriggeredAbilityType.BarbedOvipositor, "BARBEDOVIPOSITOR_DefinitelyKill=10 BARBEDOVIPOSITOR_PossibleKill=10", 4, 4, 0)]
    [InlineData(TriggeredAbilityType.CosmicHorror, "COSMICHORROR_StepOnDecoyToAttack=10", 4, 3, 10)]
    public void AttacksAreWorthWhatTheAbilityAdds(TriggeredAbilityType type, string weights, int column, int row, int expected)
    {
        // The target carries both effects in each row, so what changes SuppressiveFire from 10 to
        // 0 is only the place of the attacker: (2, 4) at a distance, or (4, 4) right beside the
        // target.
        _battle.AddEffect(Enemy, EffectType.Overwatch_AutoAttack);
        _battle.AddEffect(Enemy, EffectType.Neuroparasite);
        Assert.Equal(expected, _battle.Runner.PlaybookDatabase.LoadPlaybook(type)!.CalculateAttackUtility(Attack(column, row), Weights(weights)));
    }

    [Theory]
    [InlineData(TriggeredAbilityType.AvalancheOfMuscle, 4, 4, true)]
    [InlineData(TriggeredAbilityType.AvalancheOfMuscle, 1, 1, false)] // has not moved
    [InlineData(TriggeredAbilityType.DeathToTheFalseSovereign, 4, 4, false)] // may strike friends
    [InlineData(TriggeredAbilityType.HeavyCoilPistol, 4, 4, false)] // does not stand there yet
    [InlineData(TriggeredAbilityType.LightImUp, 4, 4, true)]
    [InlineData(TriggeredAbilityType.Ignivane, 2, 4, false)] // nobody is behind
    [InlineData(TriggeredAbilityType.RapidFire, 4, 4, false)] // has moved
    public void BlowsOfTheAbilityItselfCountAsWell(TriggeredAbilityType type, int column, int row, bool isWorthIt)
    {
        var playbook = _battle.Runner.PlaybookDatabase.LoadPlaybook(type)!;
        // No weights are passed, so a positive worth has to come from the blow that the ability
        // itself adds. Only the sign is compared, which leaves the exact damage free to change.
        Assert.Equal(isWorthIt, playbook.CalculateAttackUtility(Attack(column, row), []) > 0);
    }

    /// <summary>As long as there is room beside him; a guard who cannot get there may go anywhere.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void AGuardStaysBesideItsWard(bool hasRoom)
    {
        var processor = _battle.Runner.OperationProcessor;
        // The parent makes the unit at (1, 1) the ward of this guard. The guard starts far from
        // it, at (7, 3), so that going back and staying away are both open questions.
        var guard = processor.AddUnit("Unit1", [_battle.Tile(7, 3).Id], _battle.Player(Battle.You).Id, SpawnSource.Ability, new() { Parent = _unit.Id }).UnitAdded!;
        // Takes each free tile around the ward, so that no place beside it is left for the guard.
        if (!hasRoom)
            foreach (var tile in _battle.Runner.BattleQuery.GetFreeAdjacentTiles(_unit.Entity.GetMainTile(_battle.State)!))
                processor.AddUnit("Unit1", [tile.Id], _battle.Player(Battle.You).Id, SpawnSource.Ability, new());
        // The place beside the ward is worth 0 in both cases. The distant one is below 0 only
        // while there is room, so the second value has to equal hasRoom.
        Assert.Equal((0, hasRoom), (Worth(1, 2), Worth(7, 4) < 0));

        KalnCore.Fix64 Worth(int column, int row) => _battle.Runner.PlaybookDatabase.LoadPlaybook(TriggeredAbilityType.SwornProtector_Protect)!
            .CalculateMovementUtility(new UtilityMovementCase(guard, _battle.Tile(column, row), null, null, null), []);
    }

    /// <summary>Otherwise a fighter would not strike back at whoever stands beside it.</summary>
    [Fact]
    public void SplintersMayHitFriendsButDoNotFlyInCloseCombat()
    {
        var playbook = _battle.Runner.PlaybookDatabase.LoadPlaybook(TriggeredAbilityType.Shrapnel)!;
        // The battle has already started, so the ranged weapon is put on the living unit rather
        // than into its configuration. It has to be there before Attack is called, because that
        // computes a prediction for the unit.
        _unit.Entity.GetComponent<WeaponsComponent>().Initialize([new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = 3 }]);
        // A real move, unlike the hypothetical places elsewhere: the first attack below is made
        // from where the unit stands, the second from a tile it would go to.
        _battle.Move(_unit, 4, 4);
        Assert.Equal(0, playbook.CalculateAttackUtility(Attack(4, 4), []));
        Assert.True(playbook.CalculateAttackUtility(Attack(2, 4), []) < 0);
    }

    [Fact]
    public void ATailLikesTargetsWithANeighbourInReach()
    {
        var playbook = _battle.Runner.PlaybookDatabase.LoadPlaybook(TriggeredAbilityType.PrehensilePincerTail)!;
        var weights = Weights("PEHENSILEPINCERTAIL_AdjacentFriend=10");
        Assert.Equal(0, playbook.CalculateAttackUtility(Attack(4, 4), weights));
        // Brings the lone enemy beside the target. The weight's friend is a friend of the target,
        // not of the attacker: the result was 0 with the attacker's own units around, and this one
        // arrival makes it 10.
        _battle.Runner.OperationProcessor.SetUnitPosition(_battle.Tile(7, 7).GetUnit(_battle.State)!, _battle.Tile(5, 5), resetPreviousTile: true);
        Assert.Equal(10, playbook.CalculateAttackUtility(Attack(4, 4), weights));
    }

    /// <summary>The last place that the summons need may be taken by then.</summary>
    [Theory]
    [InlineData(3, 4, 4, 20)]
    [InlineData(1, 4, 4, 0)]
    [InlineData(3, 5, 4, 0)] // stands beside the enemy already
    [InlineData(3, 4, 7, 0)] // not beside the enemy
    public void AnOnslaughtLikesChargesThatLeaveRoomForItsSummons(int summons, int column, int row, int expected)
    {
        // A battle of its own, because the number of summons has to be configured before the start
        // and the shared battle has already started with 1. The expected worth is 10 for each
        // summon but one, given enough free tiles: 3 summons give 20, and 1 gives 0.
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        // In the row with column 5 the unit starts on the very tile it attacks from, so there is
        // no charge. In the others it comes from (0, 0).
        var unit = battle.Add(Battle.You, column == 5 ? 5 : 0, column == 5 ? 4 : 0);
        var enemy = battle.Add(Battle.Foe, 4, 5);
        battle.Configuration.Abilities.Add(TriggeredAbilityType.AggressiveOnslaught, AbilityBench.Numbers($"nrOfSummons {summons}"));
        battle.Start();
        var attack = UtilityAttackCase.Base(unit.Entity, new UnitPosition(battle.Tile(column, row)), enemy.Entity, ActiveAbilityType.Brem_NormalAttack);
        var playbook = battle.Runner.PlaybookDatabase.LoadPlaybook(TriggeredAbilityType.AggressiveOnslaught)!;
        Assert.Equal(expected, playbook.CalculateAttackUtility(attack, Weights("AggressiveOnslaught_PerFreeTileAfterCharge=10")));
    }

    [Fact]
    public void BlowsThatMakeEachOtherWorthMoreComeToAnEnd()
    {
        // Both abilities add blows of their own, and each blow is an attack that the other could
        // value again. The test holds only if that mutual valuing stops, since endless recursion
        // would end the whole test process instead of failing one case.
        foreach (var type in new[] { TriggeredAbilityType.AvalancheOfMuscle, TriggeredAbilityType.DeathToTheFalseSovereign })
            _battle.Runner.OperationProcessor.AddTriggeredAbility(_unit.Entity, type, new(1));
        var position = new UnitPosition(_battle.Tile(7, 6));
        var lone = _battle.Tile(7, 7).GetUnit(_battle.State)!;
        var attack = UtilityAttackCase.ForDamagePrediction(
            _unit.Entity, position, lone, _battle.Runner.BattleQuery.GetNormalAttackPrediction(_unit.Entity, lone, position), ActiveAbilityType.Brem_NormalAttack);
        // Goes through the damage utility instead of a single playbook, so that the abilities the
        // unit has can take part together.
        var utility = UtilityTests.Utilities(_battle, []).GetUtility(UtilityType.Damage, default);
        Assert.True(utility.EvaluateAttack(attack) > 0);
    }

    [Theory]
    [InlineData(TriggeredAbilityType.AvalancheOfMuscle, 20)]
    [InlineData(TriggeredAbilityType.FireOfAbsolution, 0)] // what it brings brings no more
    public void FireOfAbsolutionMindsWhoStandsBesideAnyBlowButItsOwn(TriggeredAbilityType blow, int expected)
    {
        // The prediction is empty, so the worth comes from the neighbours and not from damage.
        // Only the last argument differs between the rows: it names the ability that deals the
        // blow, and the playbook gives 0 when that is its own.
        var attack = UtilityAttackCase.ForDamagePrediction(_unit.Entity, _battle.Tile(4, 4), Enemy, new DamagePredictionResult(), blow);
        Assert.Equal(
            expected, _battle.Runner.PlaybookDatabase.LoadPlaybook(TriggeredAbilityType.FireOfAbsolution)!
                .CalculateAttackUtility(attack, Weights("FIREOFABSOLUTION_AdjacentFriend=10")));
    }

    /// <summary>Half a point is not lost.</summary>
    [Fact]
    public void GavruskLikesHalfOfWhatHeMayDealToThessiks()
    {
        _battle.Runner.OperationProcessor.AddTrait(Enemy, UnitTrait.Thessik, isTemporary: false);
        var attack = UtilityAttackCase.ForDamagePrediction(
            _unit.Entity, _battle.Tile(4, 4), Enemy, new DamagePredictionResult { TotalDamage = new(10, 15) }, ActiveAbilityType.Brem_NormalAttack);
        // The damage lies between 10 and 15, on average 12.5, and 50 percent of that is 6.25. The
        // cast applies to 25 before the division; with plain integers 25 / 4 would be 6 and the
        // quarter would be lost.
        Assert.Equal(
            (KalnCore.Fix64)25 / 4,
            _battle.Runner.PlaybookDatabase.LoadPlaybook(UnitSpecificBehaviourType.Gavrusk)!
                .CalculateAttackUtility(attack, Weights("Gavrusk_DamageToThessiksBonusPct=50")));
    }

    /// <summary>
    /// Looked up by tile at each use, so it is whoever stands at (5, 4) at that moment. A test that
    /// moves this archer away would no longer get it from here.
    /// </summary>
    private IEntity Enemy => _battle.Tile(5, 4).GetUnit(_battle.State)!;

    /// <summary>
    /// A normal attack on that enemy as if the unit stood on the given tile. The prediction is
    /// computed for the same tile and for the current state, so changes to weapons, traits or
    /// positions have to come before the call.
    /// </summary>
    private UtilityAttackCase Attack(int column, int row) => UtilityAttackCase.ForDamagePrediction(
        _unit.Entity, _battle.Tile(column, row), Enemy,
        _battle.Runner.BattleQuery.GetNormalAttackPrediction(_unit.Entity, Enemy, _battle.Tile(column, row)), ActiveAbilityType.Brem_NormalAttack);
}
