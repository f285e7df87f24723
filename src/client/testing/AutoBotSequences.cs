/*
 * Drives the client's own screens through three playable goals: improving a hero, and fighting
 * battles of the campaign, the waves and the hero event. The public sequences hold the step
 * methods, which are iterators: the code up to the next yield runs only when the caller asks for
 * another wait, so nested steps must be enumerated and passed on. Each goal first lets
 * AutoBotProgram.Navigate end a running battle and open its page, then acts through the handlers
 * of the screens. The three kinds of battle meet in Fight, which starts the battle and leaves the
 * rest to FinishBattle. Progress is read back from the screens and the player's state, as no field
 * here remembers it between runs.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Steps of an experienced player: improving a hero, or choosing a battle, fighting it and coming back. A sequence ends by itself if there is nothing to do.</summary>
internal static class AutoBotSequences
{
    /// <summary>
    /// MostTries bounds each loop that counts tries on its own, so nested loops do not share one
    /// budget. At one pause of a second per try, 40 tries are about 40 seconds.
    /// </summary>
    private const int TutorialLevels = 15, HighestLevel = 48, MostTries = 40, MostRaids = 12, Tickets = 99, EnergyOfBattle = 10;

    /// <summary>
    /// Steps holds the method and not its result, so each run gets a fresh iterator and the same
    /// sequence can stand twice in one program.
    /// </summary>
    public static readonly AutoBotSequence Raid = new("an improvement of a hero", null) { Steps = ImproveHero, IsLed = true };
    public static readonly AutoBotSequence RandomUnlockedCampaignBattle = new("a battle of the campaign", null) { Steps = FightInCampaign, IsLed = true, IsFought = true };
    /// <summary>
    /// IsOpen is needed as the steps read the screen of the waves without a null check, which a
    /// player without that mode might not get to open.
    /// </summary>
    public static readonly AutoBotSequence Onslaught = new("a battle of waves", null) { Steps = FightWaves, IsLed = true, IsFought = true, IsOpen = it => it.FeatureUnlocker.HasUnlockedWaves() };
    public static readonly AutoBotSequence LHE = new("a battle of the hero event", null)
        { Steps = FightOnRoad, IsLed = true, IsFought = true, IsOpen = it => it.FeatureUnlocker.HasUnlockedLinearHeroEvent() };

    /// <summary>The buttons that leave a battle's result. The way home comes before the next battle.</summary>
    private static readonly string[] _waysOn = ["/Continue", "UI/BattleResult_Map", "UI/BattleEndScreen_Next", "UI/BattleEndScreen_Retry"];

    private static MenuSystems Menus => Globals.Get().menuSystems;
    /// <summary>
    /// Searched anew at each access and null when there is no such view. FinishBattle relies on
    /// this: a cached view could not show that the battle's view has been replaced.
    /// </summary>
    private static KalnMainView? View => SceneObject.FindAll<KalnMainView>().FirstOrDefault();

    /// <summary>Gives the player something, but only if the server trusts the game.</summary>
    private static void Cheat(Action give)
    {
        // Otherwise the gift is silently dropped, so callers get no sign of it and their steps
        // must also end without the gift.
        if (Globals.Get().gameServices.IsBelieved) give();
    }

    private static IEnumerable<AutoBotWait> ImproveHero(UserProgression player)
    {
        QMLogger.LogDebug("[AutoBot] RaidSequence");
        QMLogger.LogDebug("[AutoBot] ViewRandomHeroInCollection");
        // Each try returns to the collection and draws another portrait at random, so the same
        // hero can come up twice. The first suitable hero ends the sequence, whether or not an
        // upgrade gets applied.
        for (var tries = 0; tries < MostTries; tries++)
        {
            foreach (var wait in AutoBotProgram.Navigate("[AutoBot] NavigateToCollection", static it => it.ToHeroCollectionTab(true))) yield return wait;
            Menus.heroCollection.Get()!.Debug_TapRandomHeroPortrait();
            // The details have to be open before they are read, as the next line takes the page
            // without a null check.
            yield return AutoBotUtils.WaitForScreenOpened(Menus.heroDetails);
            var page = Menus.heroDetails.Get()!;
            var hero = page.GetCurrentUnit();
            if (hero.IsLocked() || hero.IsMaxRank()) continue;
            // A waiting promotion is done first, and the pause gives it time before the upgrades
            // of the same page are used.
            if (hero.IsPendingPromotion())
            {
                page.HandleOnPromoteTapped();
                yield return AutoBotUtils.Pause(3);
            }
            Cheat(() =>
            {
                // Level 48 or lower is raised to 49, while a hero at 49 or above is left as it is,
                // so the cheat never lowers a level.
                if (hero.GetXp().CurrentLevel.GetValue() > HighestLevel) return;
                player.UnitProgression.Cheat_UnitStatXpLevel(hero.Id, HighestLevel + 1);
                Menus.Refresh();
            });
            foreach (var wait in OpenUpgradeAndDoStuffUntilApplied(player)) yield return wait;
            yield break;
        }
        // Reached only when all 40 draws gave heroes that are locked or at the highest rank. Tell
        // makes a wait that is already over, so it reports and does not block.
        yield return AutoBotWait.Tell("no hero can be improved");
    }

    /// <summary>Applies an upgrade, crafts it, or fights for its parts.</summary>
    private static IEnumerable<AutoBotWait> OpenUpgradeAndDoStuffUntilApplied(UserProgression player)
    {
        QMLogger.LogDebug("[AutoBot] OpenUpgradeAndDoStuffUntilApplied");
        // Null means that no unapplied upgrade was opened. The loop below needs an open popup to
        // start from, so the steps end here.
        if (Menus.heroDetails.Get()!.Debug_OpenFirstUnappliedUpgrade() == null)
        {
            QMLogger.LogWarning("[AutoBot] Ended up in unexpected state");
            yield break;
        }
        yield return AutoBotUtils.Pause(1);
        var (apply, craft) = (Menus.applyUpgrade, Menus.craftableUpgrades);
        // Counts the presses of "raid again" over the whole improvement, not for each battle. The
        // first raid, started from the preview, is not counted. After 12 presses, a result screen
        // that lacks neither energy nor tickets is left at once.
        var raids = 0;
        // Each pass looks at which screen is open and takes one step, so the path need not be
        // known in advance. The order of the checks matters: the upgrade's popup can still be open
        // beneath the raid's rewards, so the rewards are checked first.
        for (var (tries, isDone) = (0, false); !isDone && tries < MostTries; tries++)
        {
            var seconds = 1f;
            if (Menus.raidRewardsScreen.IsScreenOpened() && Menus.raidRewardsScreen.Get() is { } raid && raid.Debug_GetCampaignIdAndIndex() is var (id, battle, type))
            {
                var campaign = player.campaignProgressions.GetCampaign(type, id)!;
                // Energy comes before tickets, and tickets before the raid, with one of them
                // handled in each pass. With neither at hand, the first pass refills energy, the
                // second gives tickets and the third raids. If cheats are not allowed, the passes
                // change nothing until the limit of tries ends the loop.
                if (!campaign.HasStaminaToPlayCampaignBattle(battle))
                {
                    QMLogger.LogDebug("[AutoBot] Not enough energy, refilling");
                    Cheat(player.staminaProgression.Cheat_RefillStamina);
                }
                else if (!campaign.HasTicketsToRaidBattle(battle)) GiveTickets();
                // Raids are limited here, as some battles can be raided without end.
                else if (raids++ < MostRaids && campaign.HasTokensToPlayCampaignBattle(battle))
                {
                    raid.HandleOnRaidAgainTapped();
                    // Overrides the usual second with a random shorter pause, for this pass only.
                    seconds = Rng.Range(0.2f, 1);
                }
                else
                {
                    QMLogger.LogDebug("[AutoBot] Raided all attempts, continue/close raid popup");
                    raid.HandleOnContinueTapped();
                    yield return AutoBotUtils.Pause(1);
                    // Leaving the rewards should uncover the upgrade. If it can be applied now,
                    // the loop ends; if not, its popup is closed and the next pass goes on with
                    // whatever is open then.
                    if (!apply.IsScreenOpened()) QMLogger.LogWarning("[AutoBot] Expected applyUpgradePopup to be open here, don't know what's up but maybe we're good");
                    else if (!(isDone = Apply()))
                    {
                        QMLogger.LogDebug("[AutoBot] Close apply upgrade popup");
                        apply.Get()!.HandleOnCloseTapped();
                    }
                }
            }
            else if (Menus.battlePreviewPopup.IsScreenOpened())
            {
                // The raid costs energy and a ticket, so both are topped up before the button is
                // pressed. Tickets are given only when none are left.
                Cheat(player.staminaProgression.Cheat_RefillStamina);
                if (player.resourceProgression.GetResourceAmount(ResourceType.raidTicket) == 0) GiveTickets();
                yield return AutoBotUtils.Pause(0.5f);
                Menus.battlePreviewPopup.Get()!.HandleOnRaidTapped(true);
            }
            else if (apply.IsScreenOpened())
            {
                isDone = Apply();
                if (!isDone)
                {
                    yield return AutoBotUtils.Pause(0.5f);
                    // True leaves the next pass to deal with the screen that was opened. False
                    // means that there is nowhere to raid for the missing part, so the popups are
                    // closed, the attempts are reset for later runs and this improvement ends
                    // without an upgrade.
                    if (!apply.Get()!.Debug_OpenRaidableLocation())
                    {
                        QMLogger.LogWarning("[AutoBot] Could not find raidable location for upgrade, bailing");
                        foreach (var wait in CloseAllUpgradePopups()) yield return wait;
                        Cheat(() => CheatResetAllCampaignLocations(player));
                        isDone = true;
                    }
                }
            }
            else if (craft.IsScreenOpened())
            {
                QMLogger.LogDebug("[AutoBot] craftable upgrade is open: craft, apply, or go to missing ingredient");
                // Only an applied upgrade returns true. After crafting or going to a missing
                // ingredient the loop continues.
                isDone = craft.Get()!.Debug_DoApplyOrCraftOrPressMissingIngredient();
                if (isDone) QMLogger.LogDebug("[AutoBot] Did apply upgrade (1)");
            }
            else
            {
                QMLogger.LogWarning("[AutoBot] Expected some popup to be open but there wasnt, maybe we closed something that we shouldnt have. Ending OpenUpgradeAndDoStuffUntilApplied");
                isDone = true;
            }
            yield return AutoBotUtils.Pause(seconds);
        }

        // Call it only while the upgrade's popup is open, as the screen is taken without a null
        // check. False leaves the popup as it is, and the caller decides whether to close it or
        // look for raids.
        bool Apply()
        {
            if (!apply.Get()!.Debug_ApplyIfPossible()) return false;
            QMLogger.LogDebug("[AutoBot] Did apply upgrade (2)");
            return true;
        }

        void GiveTickets()
        {
            QMLogger.LogDebug($"[AutoBot] Not enough raid tickets, cheating {Tickets}");
            Cheat(() => player.resourceProgression.Cheat_UpdateResourceAmount(ResourceType.raidTicket, Tickets));
        }
    }

    private static IEnumerable<AutoBotWait> CloseAllUpgradePopups()
    {
        var (apply, craft) = (Menus.applyUpgrade, Menus.craftableUpgrades);
        // Closes one popup in each turn and checks again after the pause, as closing one may leave
        // the other open.
        for (var tries = 0; tries < MostTries && (apply.IsScreenOpened() || craft.IsScreenOpened()); tries++)
        {
            if (apply.IsScreenOpened()) apply.Get()!.HandleOnCloseTapped();
            else craft.Get()!.HandleOnCloseTapped();
            yield return AutoBotUtils.Pause(1);
        }
    }

    /// <summary>Resets the attempts of all campaign battles for the next raids. The first battles, which teach the game, are left out.</summary>
    private static void CheatResetAllCampaignLocations(UserProgression player)
    {
        QMLogger.LogWarning("[AutoBot] CheatResetAllCampaignLocations");
        // In a standard campaign the indices 0 to 14 are skipped and 15 is the first to be reset;
        // other campaigns start at 0. Battles that still have attempts are not touched.
        foreach (var campaign in player.campaignProgressions.IterateOverAllCampaigns())
            for (var battle = campaign.CampaignType == CampaignType.Standard ? TutorialLevels : 0; battle < campaign.GetNumberOfLocations(); battle++)
                if (!campaign.HasTokensToPlayCampaignBattle(battle)) campaign.CheatResetTokens(battle);
    }

    /// <summary>Fights any battle on the visible part of the campaign.</summary>
    private static IEnumerable<AutoBotWait> FightInCampaign(UserProgression player)
    {
        var campaign = player.campaignProgressions.GetFunnelCampaign().CampaignId;
        foreach (var wait in AutoBotProgram.Navigate("[AutoBot] NavigateToCampaign", it => it.ToCampaign(true, CampaignType.Standard, campaign))) yield return wait;
        QMLogger.LogDebug("[AutoBot] StartCampaignBattle");
        var preview = Menus.battlePreviewPopup;
        // Locked battles only show a message, so others are tried.
        for (var tries = 0; tries < MostTries && !preview.IsScreenOpened(); tries++)
        {
            Menus.campaignScreen.Get()!.Debug_TapRandomLevelButton();
            yield return AutoBotUtils.Pause(0.5f);
        }
        // The loop above also ends when its tries run out, so only this check tells whether there
        // is a preview to start from.
        if (!preview.IsScreenOpened())
        {
            QMLogger.LogWarning("[AutoBot] StartCampaignBattle: battlePreviewPopup is not opened, cannot start campaign battle, very sad unknown state");
            yield break;
        }
        // A refusal of the refill does not stop the steps. The battle is then started anyway, and
        // Fight reports it if none begins.
        if (!player.staminaProgression.CanSpend(EnergyOfBattle))
        {
            QMLogger.LogDebug("[AutoBot] Not enough energy, refilling");
            Cheat(player.staminaProgression.Cheat_RefillStamina);
        }
        yield return AutoBotUtils.Pause(1);
        foreach (var wait in Fight(() => preview.Get()!.HandleOnStartBattleTapped(true), "[AutoBot] HandlePostCampaignBattle")) yield return wait;
    }

    /// <summary>Fights the highest open wave of any track for which the player has heroes.</summary>
    private static IEnumerable<AutoBotWait> FightWaves(UserProgression player)
    {
        var waves = player.WavesProgression;
        foreach (var wait in AutoBotProgram.Navigate("[AutoBot] NavigateToOnslaught", static it => it.ToWaves(true))) yield return wait;
        QMLogger.LogDebug("[AutoBot] StartOnslaughtBattle");
        // The popup for honouring heroes may cover the page, so it is dealt with before the tracks
        // are used, and once more after the battle.
        foreach (var wait in Honour()) yield return wait;
        List<(int Track, int Tier, int Battle)> open = [];
        // Each track adds at most one battle. If tiers 0 to 2 are open and tier 3 is not, tier 2
        // is taken, and in it the last open battle. A track is left out if heroes are missing for
        // that tier; lower tiers are not tried instead.
        for (var track = 0; track < waves.GetNumberOfTracks(); track++)
            if (waves.GetTiers(track).FindLast(it => IsOpen(it.Status)) is { } tier && tier.Battles.FindLast(it => IsOpen(it.Status)) is { } battle
                && waves.GetMissingUnitAmountToPlayTier(track, tier.Index) == 0) open.Add((track, tier.Index, battle.Index));
        if (open.Count == 0)
        {
            yield return AutoBotWait.Tell("no battle of waves is open");
            yield break;
        }
        var chosen = open[Rng.Range(0, open.Count)];
        Menus.wavesScreen.Get()!.HandleOnTrackTabTapped(chosen.Track);
        yield return AutoBotUtils.Pause(1.5f);
        // Level-ups are claimed before the preview is shown, one in each turn, as several may be
        // waiting.
        for (var tries = 0; tries < MostTries && waves.HasPendingLevelUp(); tries++)
        {
            QMLogger.LogDebug("[AutoBot] Onslaught HasPendingLevelUp");
            Menus.viewCommandExecutor.ClaimWavesLevelUp();
            yield return AutoBotUtils.Pause(1);
        }
        QMLogger.LogDebug("[AutoBot] ShowWavesBattlePreviewPopup");
        Menus.viewCommandExecutor.ShowWavesBattlePreviewPopup(chosen.Track, chosen.Tier, chosen.Battle);
        yield return AutoBotUtils.Pause(1.5f);
        Cheat(waves.CheatRefillBattleTokens);
        foreach (var wait in Fight(() => Menus.wavesPreview.Get()!.HandleOnStartBattleTapped(true), "[AutoBot] HandlePostOnslaughtBattle")) yield return wait;
        yield return AutoBotUtils.Pause(2);
        foreach (var wait in Honour()) yield return wait;

        static bool IsOpen(WaveStatus status) => status is WaveStatus.Open or WaveStatus.Repeatable;
    }

    private static IEnumerable<AutoBotWait> Honour()
    {
        // Does nothing when the popup is closed, so callers need not check first.
        if (!Menus.honorYourHeroes.IsScreenOpened()) yield break;
        QMLogger.LogDebug("[AutoBot] Collecting HonorYourHeroesPopup reward");
        Menus.honorYourHeroes.Get()!.Debug_ConfirmWithFirstHero();
        yield return AutoBotUtils.Pause(2);
    }

    /// <summary>Fights the next battle of the hero event, or any if all are open.</summary>
    private static IEnumerable<AutoBotWait> FightOnRoad(UserProgression player)
    {
        var road = player.LinearHeroEventProgression;
        foreach (var wait in AutoBotProgram.Navigate("[AutoBot] NavigateToLHE", static it => it.GoToLinearHeroEvent(true))) yield return wait;
        QMLogger.LogDebug("[AutoBot] StartLHEBattle");
        // The encounters of all tiers are put into one list, so that comparing the two counts
        // shows whether the whole road is open.
        List<ILinearHeroEventEncounterModel> all = [.. road.GetTiers().SelectMany(tier => tier.GetEncounters())], open = all.FindAll(it => road.HasUnlockedEncounter(it.GetEncounterId()));
        if (open.Count == 0)
        {
            yield return AutoBotWait.Tell("no battle of the hero event is open");
            yield break;
        }
        // With 7 of 10 encounters open, the latest unlocked one is fought. With 10 of 10 there is
        // no next one, so null leads to a random choice below, as it also does if the latest is
        // not among the open ones.
        var next = open.Count == all.Count ? null : open.Find(it => it.GetEncounterId() == road.GetLatestUnlockedEncounterId());
        Menus.viewCommandExecutor.ShowLinearHeroEventBattlePreviewPopup(0, next ?? open[Rng.Range(0, open.Count)]);
        yield return AutoBotUtils.Pause(1.5f);
        Cheat(road.GetBattleTokenProgression().Cheat_RefillStamina);
        foreach (var wait in Fight(() => Menus.linearHeroEventPreview.Get()!.HandleOnStartBattleTapped(true), "[AutoBot] HandlePostLHEBattle")) yield return wait;
    }

    /// <summary>Fights a battle, from its start until its result has been left.</summary>
    /// <param name="line">The line in the log before the result.</param>
    private static IEnumerable<AutoBotWait> Fight(Action begin, string line)
    {
        QMLogger.LogDebug("[AutoBot] HandleOnStartBattleTapped");
        begin();
        KalnViewLogger.AddBreadcrumb("[AutoBot] Wait for loading to begin");
        yield return AutoBotUtils.Pause(1);
        // No exit is needed after this, as FinishBattle ends at once when no battle is active.
        if (!RunningBattle.IsActive) yield return AutoBotWait.Tell("the battle was refused");
        foreach (var wait in FinishBattle(line)) yield return wait;
    }

    /// <summary>Finishes the running battle, whoever has started it. After the deployment the computer fights. The first battles of the game follow each other, so there may be several.</summary>
    internal static IEnumerable<AutoBotWait> FinishBattle(string line)
    {
        // Without a running battle nothing is done, which lets Navigate call this before every
        // page. With one, the loop repeats for as long as another battle has begun by the time
        // loading ends.
        while (RunningBattle.IsActive)
        {
            // A battle that is already past its deployment never shows that screen again, so the
            // end of the battle is accepted too. A missing view counts as not over.
            yield return new("the heroes to take their places", () => Menus.BattleMenus.unitDeploymentHud!.IsScreenOpened() || View?.IsBattleOver() == true);
            yield return AutoBotUtils.Pause(2);
            // The press may not take effect at once, so it is repeated every two seconds while the
            // screen stays open. If the battle was already over, the loop is skipped.
            for (var tries = 0; tries < MostTries && Menus.BattleMenus.unitDeploymentHud!.IsScreenOpened(); tries++)
            {
                KalnViewLogger.AddBreadcrumb(tries == 0 ? "[AutoBot] Hope that deployment is ok, press button" : "[AutoBot] unitDeploymentHud still active, trying to press button again");
                Menus.BattleMenus.unitDeploymentHud!.Get()!.HandleOnStartBattleTapped(true);
                yield return AutoBotUtils.Pause(2);
            }
            QMLogger.LogDebug(line);
            // Kept to notice the way out: once the search finds another view or none, or loading
            // begins, the battle has been left.
            var view = View;
            for (var tries = 0; ReferenceEquals(View, view) && !Loader.IsLoading(); tries++)
            {
                // Other loops give up quietly, but this one throws, since a battle that cannot be
                // left would block every later step.
                if (tries == MostTries) throw new InvalidOperationException("the battle could not be left");
                // Conversations before the result and new heroes after it wait for a tap.
                var found = Reach.Controls();
                // The first match wins: the ways on in their listed order, then a control that the
                // game proposes. A search without a match gives a value whose name is null, which
                // is passed over. If nothing is left, the screen itself is tapped.
                if (_waysOn.Select(way => found.Find(it => it.Name.EndsWith(way, StringComparison.Ordinal))).Append(found.Find(static it => it.IsProposed)).FirstOrDefault(static it => it.Name != null)
                    is { Name: not null } next) AutoBotUtils.ClickAt(next.At.X, next.At.Y);
                else AutoBotUtils.TapScreen();
                yield return AutoBotUtils.Pause(1);
            }
            KalnViewLogger.AddBreadcrumb("[AutoBot] Wait for loading to end");
            // The outer loop may only ask for an active battle after loading, as the next battle
            // may be what is being loaded.
            yield return new("the end of loading", static () => !Loader.IsLoading());
        }
    }
}
