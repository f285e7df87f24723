/*
 * Plays the track pages of the waves and the beach in a simulated world and checks popups, chests,
 * tiers and the progress behind them. A test begins a TracksPage, lets the world run, then taps by
 * term or calls a handler, and compares the page with the progression models. Where progress is
 * changed directly on a model, the menus are refreshed or a page is opened before the widgets are
 * read. xUnit makes a new instance for each test, so no World is shared and Dispose ends the one
 * in use.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class TrackScreenTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>Nothing is spent before the battle begins, and each obstacle is told.</summary>
    [Fact]
    public void WhoeverLacksTokensOrHasAFullChestHearsOfIt()
    {
        var menus = new TracksPage().Begin(TracksPage.Waves);
        _world.Wait();
        var waves = menus.Player.WavesProgression;
        var tokens = waves.GetBattleTokenProgression();
        // Spending exactly what is there leaves zero tokens, the first of the two obstacles.
        tokens.Spend(tokens.GetCurrentAmount());
        _world.Tap("UI/BattlePreviewPopup_Battle");
        Assert.False(menus.wavesPreview.Get()!.IsHidden());
        // The handler is called without the button, so the refusal has to hold there too.
        menus.wavesPreview.Get()!.HandleOnStartBattleTapped(true);
        Assert.False(menus.wavesPreview.Get()!.IsHidden());
        // Both refusals left the preview open. It is hidden by hand, else IsHidden below would say
        // nothing about the full chest.
        menus.wavesPreview.Get()!.ImmediatelyHide();

        // With these 60 points the chest is full, so the next tap on Battle must lead to the chest
        // and not to the preview. Opening it settles the pending level and leaves the player at
        // level 2.
        waves.AddXpLocally(60);
        menus.Refresh();
        _world.Wait();
        _world.Tap("UI/BattlePreviewPopup_Battle");
        Assert.True(menus.wavesPreview.Get()!.IsHidden());
        _world.Tap("UI/QuestScreen_Open");
        Assert.False(waves.HasPendingLevelUp());
        Assert.Equal(2, waves.GetCurrentLevel().GetValue());
    }

    [Fact]
    public void EachAllianceHasATrackOfItsOwn()
    {
        var menus = new TracksPage().Begin(TracksPage.Beach);
        _world.Wait();
        var beach = menus.Player.TreasureBeachProgression;
        // The tab is found by the name of the alliance at index 2, and the same index must then be
        // stored as the last selected track.
        _world.Tap(KalnLocalization.Units.GrandAllianceNameTerm(beach.GetGrandAllianceId(2)));
        Assert.Equal(2, beach.GetLastSelectedTrackIndex());
        _world.Tap("UI/BattlePreviewPopup_Battle");
        Assert.False(menus.treasureBeachPreview.Get()!.IsHidden());
    }

    [Fact]
    public void TheBeachOpensWhereThePlayerWasLastAlsoWhenAllIsWonThere()
    {
        var menus = new TracksPage().Begin(TracksPage.Waves);
        var beach = menus.Player.TreasureBeachProgression;
        for (var track = 0; track < 3; track++)
        {
            beach.SetLastSelectedTrack(track);
            // Tiers count from 0, so the tier count itself is one past the last tier: everything
            // on this track is won.
            beach.CheatToState(track, beach.GetTiers(track).Count, 0, 0);
            menus.navigation.ToGameModes();
            _world.Wait();
            // The card tells of the track that was open last.
            Assert.Contains(SceneObject.Find(nameof(GameModeTreasureBeachSection))!.Transform.GetInChildren<TextLabel>(inactive: false), static it => it.Text == HudTexts.Get("UI/GameMode_Screen_TreasureBeach_NotConfigured"));
            menus.viewCommandExecutor.ToTreasureBeach(true);
            _world.Wait();
            Assert.Equal(track, beach.GetLastSelectedTrackIndex());
        }
        // Where all is won, tokens buy nothing.
        Assert.DoesNotContain(SceneObject.FindAll<StaminaTokensWidget>(), it => it.ActiveAndEnabled);
    }

    [Fact]
    public void ShardsThatWereWonAreNotPromisedAgain()
    {
        var menus = new TracksPage().Begin(TracksPage.Waves);
        var (waves, beach) = (menus.Player.WavesProgression, menus.Player.TreasureBeachProgression);
        _world.Wait();
        Assert.Equal((true, true), Promises());
        // As the tier index equals the number of tiers, no tier is left to win on any track, and
        // both promises must go.
        for (var track = 0; track < waves.GetNumberOfTracks(); track++) waves.CheatToState(track, waves.GetNumberOfTiers(track), 0);
        menus.Refresh();
        _world.Wait();
        Assert.Equal((false, false), Promises());

        // The last chest of a track holds shards of somebody else.
        menus.viewCommandExecutor.ToTreasureBeach(true);
        _world.Wait();
        Assert.Equal((true, true), Promises());
        // One step short of the end: with n tiers this is tier n - 1, at its last battle. The
        // featured hero of the page is gone, but the last tier still shows one.
        for (var track = 0; track < 3; track++) beach.CheatToState(track, beach.GetTiers(track).Count - 1, beach.GetTiers(track)[^1].Battles.Count - 1, 0);
        menus.Refresh();
        _world.Wait();
        Assert.Equal((false, true), Promises());

        // By the page, and by the end of a tier.
        static (bool, bool) Promises() => (
            SceneObject.FindAll<FeaturedHeroPreviewWidget>().Any(it => it.SceneObject.ActiveInHierarchy),
            SceneObject.FindAll<TrackTierWidget>().Any(it => it.SceneObject.ActiveInHierarchy && it.HasHero));
    }

    /// <summary>Everybody else is only told what comes before.</summary>
    [Fact]
    public void DevelopersGetIntoLockedTiersByATap()
    {
        var menus = new TracksPage().Begin(TracksPage.Waves);
        _world.Wait();
        Assert.Equal(0, TapHighestTier());
        menus.Settings = new() { AllowCheatMode = true, CheatMode = true };
        Assert.Equal(menus.Player.WavesProgression.GetNumberOfTiers(0) - 1, TapHighestTier());

        int TapHighestTier()
        {
            // The highest tier has the lowest sibling index, as the first one stands at the
            // bottom. The click goes straight to the button's event, so the tier need not be
            // scrolled into view.
            SceneObject.FindAll<TrackTierWidget>().MinBy(it => it.Transform.SiblingIndex)!.Get<Button>()!.Clicked.Send();
            _world.Wait(4);
            // Gives the index of the first open tier: 0 as long as the tap did nothing, the last
            // index once it was let through.
            return menus.Player.WavesProgression.GetTiers(0).FindIndex(it => it.Status == WaveStatus.Open);
        }
    }

    /// <summary>The first tier stands lowest, where the page opens.</summary>
    [Fact]
    public void ASignTellsThatHarderTiersStandAbove()
    {
        new TracksPage().Begin(TracksPage.Waves);
        _world.Wait();
        var list = SceneObject.FindAll<TrackTierWidget>()[0].GetInParents<ScrollRect>()!;
        // Inactive images are searched as well, so the sign can also be found while it is hidden.
        var sign = list.GetInChildren<Image>(inactive: true).First(it => it.SceneObject.Name == "up").SceneObject;
        Assert.True(sign.ActiveInHierarchy);
        list.ScrollToTop();
        _world.Wait(0.2f);
        Assert.False(sign.ActiveInHierarchy);
    }

    /// <summary>The second of two quick taps was meant for the button, also when the popup takes long to come.</summary>
    [Fact]
    public void OnlyAPopupThatWasSeenClosesByATapBesideIt()
    {
        var menus = new TracksPage().Begin(TracksPage.Beach);
        _world.Wait();
        // Eight units from the left edge and at half of the height of 960, which is outside the
        // popup.
        Vector2 beside = new(8, 480);
        EventRouter.TapAt(Taps.Buttons("UI/BattlePreviewPopup_Battle").First().RectTransform.OnScreen().Center);
        // Only one step passes between the taps, so the second comes before the popup counts as
        // seen and must not close it. The same tap after a full wait does.
        _world.Step(0.7f);
        EventRouter.TapAt(beside);
        _world.Wait();
        Assert.False(menus.treasureBeachPreview.Get()!.IsHidden());
        EventRouter.TapAt(beside);
        _world.Wait();
        Assert.True(menus.treasureBeachPreview.Get()!.IsHidden());
    }

    /// <summary>The end of the next battle would take it away.</summary>
    [Fact]
    public void APresentThatWasPutAsideIsOfferedBeforeTheNextBattle()
    {
        var menus = new TracksPage().Begin(TracksPage.Beach);
        WinWaves(menus);
        menus.viewCommandExecutor.ToWaves(true);
        _world.Wait();
        var present = menus.honorYourHeroes.Get()!;
        // Going back hides the present but claims nothing, so it has to return at the tap on
        // Battle, in place of the preview.
        present.HandleOnBackButtonPressed();
        _world.Wait();
        Assert.True(present.IsHidden());
        _world.Tap("UI/BattlePreviewPopup_Battle");
        Assert.Equal((false, true), (present.IsHidden(), menus.wavesPreview.Get()!.IsHidden()));
        _world.Wait();
        present.Debug_ConfirmWithFirstHero();
        _world.Wait();
        Assert.False(menus.Player.WavesProgression.HasUnclaimedRewardsOfHonorYourHeroes());
    }

    /// <summary>
    /// Wins the first battle of the first track on the model alone, without a battle scene.
    /// StartLocation and CompleteLocation get the same battle data and the same indices, so the win
    /// belongs to the battle that was begun.
    /// </summary>
    private static void WinWaves(MenuSystems menus)
    {
        var waves = menus.Player.WavesProgression;
        TempBattleData battle = new();
        battle.GenerateNewBattleId();
        battle.SetBattleStartTime();
        var heroes = menus.Player.UnitProgression.GetStrongestPlayerUnits(5).ToList();
        // Answers a single question, the lineup, with a new list of the five heroes, and gives
        // null for the others.
        var statistics = Answers.Create<KalnBattle.IBattleStatisticQuery>((question, _) => question == "GetLineupOfPlayer" ? heroes.ToList() : null);
        waves.StartLocation(0, 0, 0, heroes, battle, null);
        // The result needs one defeated state for each wave of the battle, so their number is
        // taken from the battle itself.
        waves.CompleteLocation(
            new(battle, statistics, [], [], []), 0, 0, 0, BattleOutcome.Win,
            new() { Waves = [.. waves.GetBattle(0, 0, 0).Waves.Select(_ => new KalnBattle.WaveState { IsDefeated = true })] });
    }

    /// <summary>The page is made anew after each battle.</summary>
    [Fact]
    public void WhatABattleHasBroughtFillsTheChestBeforeThePlayersEyes()
    {
        var menus = new TracksPage().Begin(TracksPage.Beach);
        var waves = menus.Player.WavesProgression;
        WinWaves(menus);
        menus.viewCommandExecutor.ToWaves(true);
        // After 0.2 seconds the bar is still on its way. Two seconds later it must stand at the
        // points of the model, and the early value must lie at least 1 below that.
        _world.Wait(0.2f);
        var bar = menus.wavesScreen.Get()!.GetInChildren<ProgressBarWithClaimableChestReward>()[0].GetInChildren<RectProgressBar>()[0];
        var shown = bar.CurrentProgress;
        _world.Wait(2);
        Assert.InRange(shown, 0, bar.CurrentProgress - 1);
        Assert.Equal(waves.GetXpOfCurrentLevel(), bar.CurrentProgress);
    }
}
