/*
 * Exercises the battle components directly, without a board or a factory, by calling their methods
 * and reading back counters, lists and derived states. Each test creates its own components, and
 * the tests share only two constant ids, 5 and 6. Within a test the calls often form one running
 * scenario: later assertions rely on the state left by earlier calls, so inserting or moving a
 * call can change the numbers expected below it.
 */
using KalnCore;
using UnitToSpawn = KalnBattle.UnitSpawningOverTimeConfiguration.UnitToSpawn;

namespace KalnBattle.Tests;

public class ComponentTests
{
    private static readonly EntityId _a = (EntityId)5, _b = (EntityId)6;

    [Fact]
    public void TraitsAndFlags()
    {
        var unit = new UnitComponent();
        unit.Traits.AddRange([UnitTrait.Hero, UnitTrait.Flying]);
        // A disabled trait does not count even though it is still in Traits, while a temporary one
        // counts without being there.
        unit.DisabledTraits.Add(UnitTrait.Flying);
        unit.TemporaryTraits.Add(UnitTrait.Ranged);
        Assert.Equal((true, false, true, false), (unit.HasTrait(UnitTrait.Hero), unit.HasTrait(UnitTrait.Flying), unit.HasTrait(UnitTrait.Ranged), unit.HasTrait(UnitTrait.Boss)));

        var flags = new UnitFlagsComponent();
        Assert.True(flags.Add(UnitFlag.TurnFinished));
        Assert.True(flags.Add(UnitFlag.Moved));
        Assert.False(flags.Add(UnitFlag.TurnFinished));
        Assert.Equal([UnitFlag.TurnFinished, UnitFlag.Moved], flags.Flags);
        // The result names the flags this call removed. With both arguments false Moved survives,
        // and the next call takes it away.
        Assert.Equal(new() { TurnFinished = true }, flags.RemoveTurnFlags(false, false));
        Assert.Equal(new() { Moved = true }, flags.RemoveTurnFlags(true, true));
        Assert.False(flags.Remove(UnitFlag.Moved));
        Assert.False(flags.Has(UnitFlag.Moved));
    }

    [Fact]
    public void UnitsCountWhatTheyDo()
    {
        var unit = new UnitComponent();
        var target = new Entity(_a);
        // Two attacks before the reset and one after it make 3 attacks over 2 turns. The reset
        // clears only the numbers of the turn, so the 2 critical hits from before are gone and 1
        // remains.
        unit.RegisterAttackMade(target, 2);
        unit.RegisterAttackMade(target, 0);
        unit.ResetUnitsAttackedThisTurn();
        unit.RegisterAttackMade(target, 1);
        Assert.Equal((3, 2, 1, 1), (unit.TotalAttacksMade, unit.TotalTurnsWithAttacksMade, unit.TotalAttacksMadeThisTurn, unit.NumCritHitsMadeThisTurn));

        // This counts attacks with critical hits, not the hits themselves: the 3 raises the
        // critical count by one and the 0 leaves it.
        unit.RegisterAttackReceived(3);
        unit.RegisterAttackReceived(0);
        Assert.Equal((2, 1), (unit.NumAttacksReceivedThisTurn, unit.NumCritAttacksReceivedThisTurn));

        unit.AddActionOverUnit_Healed(_b, 0);
        Assert.Empty(unit.ActionsOverUnitsByEntityId);
        // Health damage 3 and armor damage 2 add up to 5, counted both for abilities and for
        // critical hits, while the 4 of power stays apart. The second call deals nothing, so the
        // hit counts stay at 1, but its flags still land: killedByUnit goes back to false and
        // overkilledByUnit becomes true.
        unit.AddActionOverUnit(_a, true, DamageType.Physical, DamageProfileType.Flame, true, true, 3, 2, 4, 0, false);
        unit.AddActionOverUnit(_a, false, DamageType.Physical, DamageProfileType.Blast, true, true, 0, 0, 0, 0, true);
        var data = unit.ActionsOverUnitsByEntityId[_a];
        Assert.Equal((false, true, 5, 5, 1, 1, 4), (data.killedByUnit, data.overkilledByUnit, data.damageDealtByAbilities, data.damageDealtByCrits, data.hitsDealt, data.criticalHitsDealt, data.PowerDamaged));
        Assert.Equal(3, data.healthDamageDealtByProfileType[DamageProfileType.Flame]);
        Assert.Equal(2, data.armorDamageDealtByType[DamageType.Physical]);
    }

    [Fact]
    public void AnAbilityIsUsableUntilSomethingForbidsIt()
    {
        var ability = new ActiveAbility(ActiveAbilityType.Heal, new(2, 50));
        Assert.True(ability.CanCurrentlyBeUsed);
        // Missing ammo matters only once the ability costs some, so this flag alone forbids
        // nothing.
        ability.HasEnoughAmmo = false;
        Assert.True(ability.CanCurrentlyBeUsed);
        ability.AmmoCost = 1;
        Assert.False(ability.CanCurrentlyBeUsed);

        // The override hides the ability's own state without replacing it. SetLevel(3) turns the
        // hidden (2, 50) into (3, 50), which shows once the override is cleared.
        ability.OverrideAbilityState = new(9, 10);
        ability.SetLevel(3);
        Assert.Equal(new(9, 10), ability.AbilityState);
        ability.OverrideAbilityState = null;
        Assert.Equal(new(3, 50), ability.AbilityState);
        Assert.Throws<ArgumentOutOfRangeException>("n", () => ability.SetLevel(0));
    }

    [Fact]
    public void AbilitiesAreKeptByType()
    {
        var active = new ActiveAbilityComponent();
        active.Add(ActiveAbilityType.NormalAttack, new(1));
        active.Add(ActiveAbilityType.Heal, new(1));
        active.Add(ActiveAbilityType.Repair, new(1));
        Assert.Null(active.GetActive());
        active.Add(ActiveAbilityType.Burrowers, new(1));
        active.Add(ActiveAbilityType.DevourAttack, new(1));
        // Adding a type that is already held changes nothing: the count stays at 5, the level at
        // 1, and DevourAttack, added after the first normal attack, remains the normal attack
        // type.
        active.Add(ActiveAbilityType.NormalAttack, new(5));
        Assert.Equal(ActiveAbilityType.Burrowers, active.GetActive()!.AbilityName);
        Assert.Equal((ActiveAbilityType.DevourAttack, ActiveAbilityType.Repair, 5), (active.NormalAttackType, active.RepairType, active.Abilities.Count));
        Assert.Equal(new Level(1), active.Abilities[ActiveAbilityType.NormalAttack].AbilityState.Level);
        Assert.True(active.Abilities.Remove(ActiveAbilityType.NormalAttack));
        Assert.Equal(ActiveAbilityType.DevourAttack, active.Abilities[^1].AbilityName);
        active.Blockers.Add(_a, new(_b, _a, false, true));
        Assert.Equal((true, false, true), (active.ActiveAbilitiesAreBlocked(), active.NormalAttackIsBlocked(), active.MachinePrimaryAbilityIsBlocked()));

        var triggered = new TriggeredAbilityComponent();
        // With no abilities there is no level to set, so 0 passes here. The same call throws
        // further down, where one ability exists.
        triggered.SetAbilityLevelForAll(0);
        triggered.Add(new(TriggeredAbilityType.Parry, "first"), new(2));
        // The type alone is the key, so another variant is no second Parry, and the first entry
        // keeps its variant and level 2.
        triggered.Add(new(TriggeredAbilityType.Parry, "second"), new(4));
        triggered.MarkAsTriggered(TriggeredAbilityType.Parry);
        triggered.MarkAsTriggered(TriggeredAbilityType.Parry);
        triggered.MarkAsTriggered(TriggeredAbilityType.Dragon);
        Assert.Throws<ArgumentOutOfRangeException>("n", () => triggered.SetAbilityLevelForAll(0));
        var parry = Assert.Single(triggered.Abilities);
        Assert.Equal(("first", 2, new Level(2)), (parry.ConfigId.VariantId, parry.TriggeredAmount, parry.AbilityState.Level));
    }

    [Fact]
    public void AbilityModificationsStopAtTheirLimit()
    {
        var modifications = new ActiveAbilityModificationsComponent();
        AbilityVarOrConst limited = AbilityConstantType.range, free = AbilityConstantType.chance;
        // Init sets an upper limit only. 7 + 7 stops at 10, and -30 then counts from 10, not from
        // 14, which gives -20. The other variable has no limit and takes the whole 50.
        modifications.Init(limited, 10);
        modifications.Add(limited, 7);
        modifications.Add(limited, 7);
        Assert.Equal(10, modifications.Get(limited));
        modifications.Add(limited, -30);
        modifications.Add(free, 50);
        Assert.Equal((-20, 50), (modifications.Get(limited), modifications.Get(free)));
    }

    [Fact]
    public void PersistentDataIsStoredByKey()
    {
        var data = new TriggeredAbilityComponent();
        Assert.False(data.TryGetPersistData("fired"));
        data.PersistData("fired", true);
        Assert.True(data.TryGetPersistData("fired"));
        Assert.Equal(1, data.TryGetPersistData<int>("fired"));
        data.PersistData("fired", false);
        Assert.False(data.TryGetPersistData("fired"));
        data.ClearPersistentData("fired");
        Assert.Null(data.TryGetPersistData<int>("fired"));
    }

    [Fact]
    public void EffectsCountDownAndKeepTargetsInOrder()
    {
        var effect = new EffectComponent { HasTurns = true, RemainingTurns = 1 };
        foreach (var id in new[] { 7, 3, 5, 5 }) effect.AddTargetId((EntityId)id);
        Assert.Equal([3, 5, 5, 7], effect.TargetIds.Select(id => (int)id));
        Assert.False(effect.ShouldBeRemoved());
        effect.RemoveOneTurn();
        effect.RemoveOneTurn();
        Assert.Equal((0, true), (effect.RemainingTurns, effect.ShouldBeRemoved()));
        // Without HasTurns, having no turns left is no reason for removal.
        Assert.False(new EffectComponent().ShouldBeRemoved());
    }

    [Fact]
    public void TurnsPassFromPlayerToPlayer()
    {
        var turn = new TurnComponent();
        Assert.Equal(TurnStage.Change, turn.GetNextTurnStage());
        turn.UpdateTurnStage(TurnStage.End);
        // The request does not replace the stage that follows End, which is still Change. Once
        // Start has been entered nothing follows, so the request is not answered again.
        turn.RequestNewTurnStage(TurnStage.Start);
        Assert.Equal(TurnStage.Change, turn.GetNextTurnStage());
        turn.UpdateTurnStage(TurnStage.Draft);
        Assert.Equal(TurnStage.Start, turn.GetNextTurnStage());
        turn.UpdateTurnStage(TurnStage.Start);
        Assert.Null(turn.GetNextTurnStage());

        turn.SetCurrentPlayer(_a);
        turn.SetCurrentPlayer(_b);
        // Naming the current player again neither starts nor ends a turn.
        turn.SetCurrentPlayer(_b);
        Assert.Equal((1, 1, 0, _a), (turn.GetAmountOfTurnsStartedByPlayer(_b), turn.GetAmountOfTurnsEndedByPlayer(_a), turn.GetAmountOfTurnsEndedByPlayer(_b), turn.PreviousPlayerId));
        Assert.Equal(3, turn.GetAmountOfTurnsEnded(2));

        turn.SetTempChangeToPlayer((EntityId)9);
        // A second temporary change is ignored while one is running, so player 9 keeps the turn,
        // and it counts as a turn started by 9.
        turn.SetTempChangeToPlayer(_a);
        Assert.Equal((EntityId)9, turn.CurrentPlayerId);
        turn.SetCurrentPlayer(_a);
        Assert.Equal(1, turn.GetAmountOfTurnsStartedByPlayer((EntityId)9));

        // Blocks are counted, so two of them need two unblocks. The extra unblock must stop at
        // zero: at -1, the next block would only bring the count back to 0 and block nothing.
        turn.BlockTurnChange();
        turn.BlockTurnChange();
        turn.UnblockTurnChange();
        Assert.True(turn.IsTurnChangeBlocked);
        turn.UnblockTurnChange();
        turn.UnblockTurnChange();
        turn.BlockTurnChange();
        Assert.True(turn.IsTurnChangeBlocked);
    }

    [Fact]
    public void PlayersKnowTheirUnitsAndPoints()
    {
        var player = new PlayerComponent { UnitIds = [(EntityId)3, (EntityId)4], TemporarilyOwnedUnitIds = [(EntityId)9], TemporarilyNotOwnedUnitIds = [(EntityId)4] };
        Assert.Equal([3, 9], player.CurrentlyOwnedUnitIds.Select(id => (int)id));

        player.AddVictoryPoints(VictoryPointSourceType.KillEnemyHero, 2);
        player.AddVictoryPoints(VictoryPointSourceType.KillEnemyHero, 5);
        // Removal takes one entry and not the whole source: the 2 goes and the 5 stays. A source
        // without points is left alone.
        player.RemoveVictoryPoints(VictoryPointSourceType.KillEnemyHero);
        player.RemoveVictoryPoints(VictoryPointSourceType.OwnTerritoryTile);
        Assert.Equal(5, player.GetTotalVictoryPoints());
        player.AddScore(ScoreEventType.Kill, 10);
        player.AddScore(ScoreEventType.Kill, 5);
        Assert.Equal((15, 15), (player.Score, player.ScoreByEventType[ScoreEventType.Kill]));
    }

    [Fact]
    public void WavesComeInTheirTurns()
    {
        var player = new PlayerComponent();
        UnitToSpawn early = new(), late = new();
        player.AddUnitToSpawnInTurn(3, late);
        player.AddUnitToSpawnInTurn(1, early);
        Assert.Equal([(1, early)], player.GetPendingOrQueuedSpawnsUntilTurn(2));
        // The skip widens the range from turn 2 to 2 + 1 = 3, which lets the late unit in. The
        // result follows the order of adding, not the turns.
        player.SpawnPerTurnSkip = 1;
        Assert.Equal([(3, late), (1, early)], player.GetPendingOrQueuedSpawnsUntilTurn(2));

        player.AddUnitToSpawnInTurn(3, early);
        // The unit is taken from the earliest turn that holds it, which is turn 1 although wave 3
        // was added first. The next call takes it from wave 3, and a third finds nothing and
        // changes nothing.
        player.ConsumeSpawnPerTurn(early);
        Assert.Equal([late, early], player.Waves[3].RemainingSpawns);
        player.ConsumeSpawnPerTurn(early);
        player.ConsumeSpawnPerTurn(early);
        player.ConsumeSpawnPerTurn(late);
        Assert.False(player.HasPendingUnitsToSpawn());

        player.SetWaveIndex(3, 7);
        player.AddUnitToWave(3, new Entity(_a));
        Assert.Equal((7, null), (player.GetWaveIndexOfUnit(_a), player.GetWaveIndexOfUnit(_b)));
    }

    [Fact]
    public void DraftsAreRegisteredAndReplaced()
    {
        var drafting = new DraftingComponent { DraftingUnitDebt = 1 };
        foreach (var id in new[] { "a", "b", "a" }) drafting.AddUnitAvailableForDrafting(id);
        // Open options keep their first indexes, so 1 and 2 remain here. Drafting by name takes a
        // copy that is still open, index 2, and one more call for the same name has no effect.
        drafting.RegisterUnitDrafted(0);
        Assert.Equal([(1, "b"), (2, "a")], drafting.GetRemainingDrafts());
        drafting.RegisterUnitDrafted("a");
        drafting.RegisterUnitDrafted("a");
        Assert.Equal([(1, "b")], drafting.GetRemainingDrafts());
        Assert.Throws<ArgumentOutOfRangeException>(() => drafting.RegisterUnitDrafted(3));

        // The debt of 1 absorbs the first dead unit, so only the second is listed.
        drafting.AddUnitDeadForDrafting(_a);
        drafting.AddUnitDeadForDrafting(_b);
        Assert.Equal([_b], drafting.UnitsDeadBeforeLastDrafting);
    }

    /// <summary>
    /// Three options are shown per draft, so a fourth must remain to offer anything new. After the
    /// free reroll the points decide: with a drafting cost of 5, exactly 5 points are refused and 6
    /// are enough.
    /// </summary>
    [Theory]
    [InlineData(3, 0, 9, false)] // all options are shown already
    [InlineData(4, 0, 0, true)]  // the first is free
    [InlineData(4, 1, 5, false)] // nothing would be left for the draft
    [InlineData(4, 1, 6, true)]
    public void RerollsOfferSomethingNewForAPrice(int remaining, int rerolls, int points, bool expected)
    {
        var drafting = new DraftingComponent
        {
            CurrentDraftingMode = DraftMode.Standard, RerolledDraftingAmount = rerolls, ReinforcementPoints = points, DraftingCost = 5,
        };
        for (var i = 0; i < remaining; i++) drafting.AddUnitAvailableForDrafting("a");
        Assert.Equal(expected, drafting.CanRerollDraftOption(new() { SelectionAmountPerDraft = 3, RerollCost = 2 }));
    }
}
