/*
 * Tests the survival event from the rules up to the screens. Two tests work on data: one lets
 * WavesBattleQuery, ViewCommandExecutor and SurvivalEventGameModeSource evaluate a hand-made
 * event, the other feeds score events into a SurvivalScoreUIBreakdown. The other two open a state
 * of SurvivalPage, let the world run with Wait and then read the widgets in the scene. The test
 * framework creates a new instance for each test, so each starts with a fresh world and disposes
 * it at the end.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class SurvivalTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>Waves and their armies are those of the event; only what the rules of rarity and medals make of them is looked at.</summary>
    [Fact]
    public void WavesTellWhatTheyAreWorthAndHowStrongHeroesAreByThen()
    {
        var menus = new SurvivalPage().Begin(SurvivalPage.Season);
        // The numbers are chosen to be told apart in the sums: the first army below has three
        // units worth 10 and one worth 50, which makes 80 for its kills, and its armyScore of 20
        // brings that to 100.
        SurvivalEventModuleData.SurvivalConfigDto config = new()
        {
            startRarity = Rarity.Uncommon, scorePerKill = new() { ["grukksNpc1Zibb:5"] = 10, ["grukksNpc7Dovoz:5"] = 50 }, bronzeMedalWave = 2, silverMedalWave = 3, silverMedalReward = "gold:100",
            scorePerTurnSkipped = 7,
            rarityCapMilestones = new() { [Rarity.Rare] = "gold:50" },
        };
        BattleSetConfigDto battles = new()
        {
            waves =
            [
                new() { round = 2, army = ["grukksNpc1Zibb:5", "grukksNpc7Dovoz:5", "grukksNpc1Zibb:5", "grukksNpc1Zibb:5"], armyScore = 20, rarityUpgradeOnCompletion = Rarity.Rare },
                new() { round = 5, army = [], rarityUpgradeOnCompletion = Rarity.Common }, new() { round = 6, army = ["grukksNpc2GrukkBoy:5"] },
            ],
        };
        var waves = WavesBattleQuery.GetUiSurvivalWaveState(battles, config, menus.Player.UnitProgression, menus.Player.LootProgression);
        // The second wave has no army and the unit of the third has no entry in scorePerKill, so
        // both come to 0.
        Assert.Equal([180, 0, 0], waves.Select(wave => wave.GetMaxAchievablePointsForClearingTheWave()));
        // The bar of points ends there: by then six rounds can have been left out.
        Assert.Equal(100 + 6 * 7, ViewCommandExecutor.GetMostPoints(battles, config));
        // An upgrade counts from the wave after the one that grants it. The second wave grants
        // Common, which is lower than the Rare already reached, so the third stays at Rare.
        Assert.Equal([Rarity.Uncommon, Rarity.Rare, Rarity.Rare], waves.Select(wave => wave.Rarity));
        // Medal waves are counted from 1: bronzeMedalWave 2 is the second entry here.
        Assert.Equal([null, Medal.Bronze, Medal.Silver], waves.Select(wave => wave.Medal));
        // Completing the first wave reaches Rare, the one rarity with a milestone reward.
        Assert.Equal([1, 0, 0], waves.Select(wave => wave.RarityUpgradeRewards?.Count ?? 0));
        // A wave with an empty army counts as defeated.
        Assert.Equal([false, true, false], waves.Select(wave => wave.WaveState.IsDefeated()));
        // Here the index is the turn. Rare is granted by the wave of round 2 but holds from round
        // 5, when the next wave comes, and the Common of that wave holds from round 6. Unlike the
        // rarities of the waves above, these do go down.
        Assert.Equal([Rarity.Uncommon, Rarity.Uncommon, Rarity.Uncommon, Rarity.Uncommon, Rarity.Rare, Rarity.Common], SurvivalEventGameModeSource.GetTurnRarities(battles.waves, config.startRarity));
    }

    [Fact]
    public void PointsAreCountedForTheWaveAndTheEnemyWhoGaveThem()
    {
        SurvivalScoreUIBreakdown scores = new();
        Assert.True(scores.Add(ScoreEventType.Kill, 2, "a", 20, 7));
        Assert.True(scores.Add(ScoreEventType.Flee, 2, "a", 31, 0));
        Assert.True(scores.Add(ScoreEventType.Damage, 2, "b", 5, 0));
        Assert.True(scores.Add(ScoreEventType.SkipTurns, 0, null, 100, 0));
        Assert.True(scores.Add(ScoreEventType.CompleteWave, null, null, 9, 0));
        Assert.False(scores.Add((ScoreEventType)77, 5, "a", 1, 1));
        // Wave 2 adds up to 20 + 7 + 31 + 5 = 63. Wave 1 gave nothing but is filled in with 0. The
        // 9 points without a wave are accepted yet belong to no total, and the refused event
        // leaves no wave 5 behind.
        Assert.Equal([(0, 100), (1, 0), (2, 63)], scores.Waves.Select(wave => (wave.Index, wave.Total)));
        // Kill and Flee both count as kills: (20 + 31) / 2 is 25 in whole numbers, with the extra
        // 7 left out. Damage alone gives "b" points but no kill, hence 0 per kill.
        Assert.Equal((2, 25, 0), (scores.Waves[2].Enemies["a"].KillsCount, scores.Waves[2].Enemies["a"].ScorePerKill, scores.Waves[2].Enemies["b"].ScorePerKill));
    }

    /// <summary>Three waves are beaten and the fifth: a medal needs all waves until its own, a rarity only that one.</summary>
    [Fact]
    public void WhatABattleHasReachedIsTicked()
    {
        new SurvivalPage().Begin(SurvivalPage.Within);
        _world.Wait();
        // Reads one sign per visible row, in sibling order, since that is the order on the screen.
        // A row counts as ticked if it has an active image with the check sprite.
        Assert.Equal("++-+----", string.Concat(SceneObject.FindAll<SurvivalBattlePreviewMilestoneWidget>().Where(row => row.ActiveAndEnabled).OrderBy(row => row.RectTransform.SiblingIndex)
            .Select(row => row.GetInChildren<Image>().Any(image => image.Sprite?.Name == "check" && image.ActiveAndEnabled) ? '+' : '-')));
    }

    [Fact]
    public void WithoutATokenThereIsNoBattleAndABetterScoreIsNewsOnce()
    {
        var menus = new SurvivalPage().Begin(SurvivalPage.Experienced);
        _world.Wait();
        Assert.True(IsNews());
        var tokens = menus.Player.LiveEventsSurvivalModuleProgression.GetStaminaProgression(menus.Player.SeasonalEventProgression.GetLiveEventId()!.Value)!;
        // With the last token spent, both the button and a direct call of the handler must leave
        // the preview open and load nothing.
        tokens.Spend(tokens.GetCurrentAmount());
        _world.Tap("UI/Survival_ToBattle");
        menus.survivalPreview.Get()!.HandleOnStartBattleTapped(true);
        Assert.False(menus.survivalPreview.Get()!.IsHidden());
        Assert.False(Loader.IsLoading());
        menus.survivalPreview.Get()!.ImmediatelyHide();

        // Leaving the page and coming back is what makes the highscore old news.
        menus.viewCommandExecutor.ToHome(true);
        _world.Wait();
        menus.viewCommandExecutor.ToSeasonalEvent(true);
        _world.Wait();
        Assert.False(IsNews());

        // Somebody who has just started the game.
        menus = new SurvivalPage().Begin(SurvivalPage.End);
        // The score is written straight into the event's data, so the page meets a highscore that
        // this player has not been seen to improve.
        menus.Player.LiveEventsProgression.GetLiveEvent(menus.Player.SeasonalEventProgression.GetLiveEventId()!.Value)!.GetComponent<SurvivalEventModuleData>()!.highScore = 900;
        menus.viewCommandExecutor.ToSeasonalEvent(true);
        _world.Wait();
        Assert.False(IsNews());

        static bool IsNews() => SceneObject.FindAll<Localize>().Any(text => text.Term == "UI/Survival_BES_NewHighscore" && text.ActiveAndEnabled);
    }
}
