/*
 * Builds a developers' sheet that moves the player's progress in waves, treasure beach, the hero's
 * road, campaigns and the machines' event, and that changes tokens and points. Elements joins one
 * group of controls for each mode, and most groups are empty while their mode isn't available. The
 * controls share a few fields: _battle is the target for several modes, and _points is the text
 * that Typed turns into a number. Changes to progress run through Do, which refreshes the menus
 * afterwards, while the buttons that start a battle call their target directly.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Puts the player at any battle of the modes that consist of many battles, and gives points of live events.</summary>
public sealed class DebugModesPanel : DebugPanel
{
    /// <summary>
    /// Plenty is what Typed gives if no number was entered. LastXp is how far short of the next
    /// level the first tap of "Just before the next level" stops.
    /// </summary>
    private const int Plenty = 100, FirstLevel = 1, LastXp = 5, MostEnemies = 60, Heroes = 5, MostHeroes = 30, MostHealth = 10000, MostSummons = 1000;

    /// <summary>
    /// _battle counts from 1 across all tiers of a track, while the modes count from 0, so each use
    /// subtracts 1. _waves is an index into BattleSets.
    /// </summary>
    private int _battle = 1, _enemies = 20, _leaders = 2, _waves, _unhurt = 1, _health = 1;
    private string _points = "";

    public override string Name => "Modes and points";
    public override int Order => 16;
    public override bool IsThere => !IsInBattle;

    private UserProgression Player => Menus.Player;

    /// <summary>
    /// The limit of the battle number comes from the beach's longest track, but is at least 20:
    /// tracks of 12 and 34 battles give 34, tracks of 12 and 15 give 20. As other modes use the
    /// same number and may be shorter, Find, the hero's road and the opening of tiers limit it
    /// again to what they have.
    /// </summary>
    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugNumber("Battle", 1, MostBattles, () => _battle, battle => _battle = battle), .. Tracks, .. HeroEvent, .. Campaign, .. Machines,
        .. Tokens, new DebugHeading("Points of events"), new DebugInput("How many", () => _points, text => _points = text), .. Points, .. Summons, .. LiveMatches,
    ];

    /// <summary>The greatest number of battles in all tiers of a track together.</summary>
    private int MostBattles => Math.Max(20, Beach.GetConfig().tracks.Max(track => track.tiers.Sum(tier => tier.battles?.Count ?? 0)));
    /// <summary>The battles that have a board of their own, which those of live matches lack. Empty in the gallery, which has no configuration.</summary>
    private static List<string> BattleSets =>
        [.. (Globals.Get()?.gameConfigData?.gameConfigDto?.battles.battleSets ?? []).Where(static it => it.Value.TrueForAll(set => !string.IsNullOrEmpty(set.boardId))).Select(static it => it.Key)];
    private IWavesProgression Waves => Player.WavesProgression;
    private ITreasureBeachProgression Beach => Player.TreasureBeachProgression;

    /// <summary>
    /// The track's index is kept next to the track, as the commands for waves and beach name a
    /// track by its place in the configuration.
    /// </summary>
    private IEnumerable<DebugElement> Tracks =>
    [
        new DebugHeading("Waves"), new DebugText(() => $"Level {Waves.GetCurrentLevel()}, {Waves.GetXpOfCurrentLevel()} experience, {Waves.GetBattleTokenProgression().GetCurrentAmount()} battle tokens"),
        .. Waves.GetConfig().tracks.Select((track, index) => new DebugButton($"{track.allowedGrandAlliance} to the battle", () => Do(() =>
        {
            // Worked out at the tap, so it follows the number chosen by then. A tier without a
            // list of battles counts as 0, and Find passes over it on the way to a later battle.
            var (tier, battle) = Find(track.tiers.ConvertAll(it => it.battles?.Count ?? 0));
            Menus.viewCommandExecutor.CheatWavesState(index, tier, battle);
        }))),
        new DebugButton("Next level", () => Do(() =>
        {
            // The last level has no next one whose experience could be looked up, so nothing
            // happens there.
            if (!Waves.HasNextLevel()) return;
            Level next = new((int)Waves.GetCurrentLevel() + 1);
            Waves.CheatToState(next, Waves.GetAccumulatedXpNeededForLevel(next));
        })),
        new DebugButton("A level down", () => Do(() =>
        {
            // With experience in the current level, the first tap only goes back to its beginning
            // and the second goes to the level below: level 4 with 30 experience becomes level 4
            // with none, then level 3. At the beginning of level 1 nothing happens.
            var level = Waves.GetXpOfCurrentLevel() > 0 ? (int)Waves.GetCurrentLevel() : (int)Waves.GetCurrentLevel() - 1;
            if (level >= FirstLevel) Waves.CheatToState(new(level), Waves.GetAccumulatedXpNeededForLevel(new(level)));
        })) { Note = "First to its beginning." },
        new DebugButton("Just before the next level", () => Do(() =>
        {
            // If the next level needs 200 experience in total, a tap at the beginning of the
            // current one sets 195. As the level then has experience, the next tap takes nothing
            // off and sets the full 200. A level that already has some experience goes to 200 at
            // once.
            if (Waves.HasNextLevel()) Waves.CheatToState(Waves.GetCurrentLevel(), Waves.GetAccumulatedXpNeededForLevel(new((int)Waves.GetCurrentLevel() + 1)) - (Waves.GetXpOfCurrentLevel() == 0 ? LastXp : 0));
        })) { Note = "A second time reaches it." },
        new DebugButton("Fill tokens", () => Do(Waves.CheatRefillBattleTokens)), TokensOf("the waves", Waves.GetBattleTokenProgression()),
        new DebugNumber("Enemies at once", 0, MostEnemies, () => _enemies, amount => _enemies = amount), new DebugNumber("Strong ones among them", 0, MostEnemies, () => _leaders, amount => _leaders = amount),
        new DebugButton("Fight them all", StartStressTest) { Note = "Five heroes against as many as stand above." },
        .. BattleSets.Count == 0 ? (DebugElement[])[] :
        [
            new DebugChoice("Waves of an event", BattleSets, () => _waves, index => _waves = index),
            new DebugButton("Survive them without the event", () => Menus.viewCommandExecutor.StartLiveEventSurvivalBattle(null, BattleSets[_waves])),
        ],
        new DebugHeading("Treasure beach"),
        new DebugText(() => string.Join("\n",
            Beach.GetConfig().tracks.Select((track, index) => $"{track.allowedGrandAlliance}: tier {Beach.GetCurrentTier(index).Index + 1}, battle {Beach.GetCurrentBattle(index).Index + 1}"))),
        .. Beach.GetConfig().tracks.Select((track, index) => new DebugButton($"{track.allowedGrandAlliance} to the battle", () => Do(() =>
        {
            var (tier, battle) = Find(track.tiers.ConvertAll(it => it.battles?.Count ?? 0));
            Menus.viewCommandExecutor.CheatTreasureBeachState(index, tier, battle);
        }))),
        .. Beach.GetConfig().tracks.Select((track, index) => new DebugButton($"{track.allowedGrandAlliance} to the last blow", () => Do(() =>
        {
            // Takes the battle that the player is at now, not the one chosen above.
            var (tier, battle) = (Beach.GetCurrentTier(index).Index, Beach.GetCurrentBattle(index).Index);
            // Leaves one point of damage to deal, so that the next hit ends the encounter: 500
            // needed means 499 dealt. Without a configuration for the battle nothing is changed.
            if (Beach.GetBattleConfig(index, tier, battle) is { } config) Menus.viewCommandExecutor.CheatTreasureBeachDamageDealt(index, config.damageToNextEncounter - 1);
        }))),
        TokensOf("the beach", Beach.GetBattleTokenProgression()),
    ];

    /// <summary>Starts a battle on a full board, to measure how slow it is.</summary>
    private void StartStressTest()
    {
        var tiers = Waves.GetConfig().tracks[0].tiers;
        // The first battle of the first tier gives the board and the ordinary enemies, from its
        // first wave. The last battle of the last tier gives the strong ones, from its last wave.
        var (weak, strong) = (tiers[0].battles![0], tiers[^1].battles![^1]);
        // Machines of war are left out before counting, so they take none of the five places. A
        // player with fewer heroes fights with those there are.
        List<IUnitModel> heroes = [.. Player.UnitProgression.GetReleasableUnits().Where(unit => !unit.IsMachineOfWar()).Take(Heroes).Select(unit => new HotseatUnitModel(unit.Id, Player.UnitProgression, UnitRarity.Rare))];
        // The strong ones are part of the total: 20 enemies with 2 strong ones make 18 ordinary
        // and 2 strong. All of them stand in a single wave in round 1, to fill the board at once.
        Menus.Battles!.StartSandboxMatch(new SandboxWavesBattleConfig(PlayerType.Human, heroes, heroes, new()
        {
            BoardId = weak.BoardId, waves = [new() { round = 1, enemies = new() { [""] = [.. Repeat(weak.waves[0], _enemies - _leaders), .. Repeat(strong.waves[^1], _leaders)] } }],
        }));

        static IEnumerable<string> Repeat(WaveConfigDto wave, int amount)
        {
            List<string> kinds = [.. wave.enemies!.Values.SelectMany(it => it)];
            // Goes round the wave's kinds until the amount is reached: 5 out of the kinds A, B and
            // C give A, B, C, A, B. With more strong ones than enemies the ordinary amount is
            // negative, which Range would refuse, so it becomes 0 and only the strong ones appear.
            return Enumerable.Range(0, Math.Max(0, amount)).Select(i => kinds[i % kinds.Count]);
        }
    }

    private IEnumerable<DebugElement> HeroEvent
    {
        get
        {
            // Joins the encounters of all tiers into one list, so that the chosen number can be
            // used as a place in it.
            var battles = Player.LinearHeroEventProgression.GetTiers().SelectMany(tier => tier.GetEncounters()).ToList();
            // Without encounters even the heading is left out. Otherwise the number is limited to
            // the length of the road: 15 chosen on a road of 12 leads to the twelfth, index 11.
            return battles.Count == 0 ? [] :
            [
                new DebugHeading("The hero's road"),
                new DebugButton("The road to the battle", () => Do(() => Menus.viewCommandExecutor.CheatLinearHeroEventState(battles[Math.Min(_battle, battles.Count) - 1].GetEncounterId()))),
                TokensOf("the road", Player.LinearHeroEventProgression.GetBattleTokenProgression()),
            ];
        }
    }

    private IEnumerable<DebugElement> Campaign
    {
        get
        {
            var campaign = Player.CampaignEventProgression;
            // Shown only once a campaign is selected. Each difficulty has a button of its own,
            // which hands over the chosen number less 1, so battle 1 becomes index 0.
            return !campaign.HasSelectedCampaign() ? [] :
            [
                new DebugHeading("The event's campaign"),
                .. Enum.GetValues<CampaignEventDifficultyMode>().Select(mode => new DebugButton($"{mode} to the battle", () => Do(() => campaign.CheatSetCompletedBattleIndex(new(mode, _battle - 1))))),
                new DebugButton("Begin the campaign anew", () => Do(() => campaign.CheatResetCampaignState(campaign.GetEventCampaignId() ?? ""))),
            ];
        }
    }

    private IEnumerable<DebugElement> Machines
    {
        get
        {
            var machines = Player.MachinesOfWarEventProgression;
            // Two conditions are nested here: the group needs a chosen unit, and the controls of a
            // run also need a current tier. Tiers are limited like battles, so 8 chosen with 5
            // tiers gives index 4. Healing and setting health use the same call, where healing
            // keeps nobody's health and passes null as the amount.
            return machines.GetChosenUnit() == null ? [] :
            [
                new DebugHeading("The machines' event"),
                new DebugButton("Open so many tiers", () => Do(() => machines.Cheat_UnlockTier(Math.Min(_battle, machines.GetTiers().Count) - 1))) { Note = "As the battle above says." },
                .. machines.GetCurrentTier() == null ? Array.Empty<DebugElement>() :
                [
                    new DebugButton("The run to the battle", () => Do(() => machines.Cheat_ForwardToBattle(_battle - 1))), new DebugButton("Heal all", () => Do(() => machines.Cheat_SetUnitsHealth(0, null))),
                    new DebugNumber("Health", 0, MostHealth, () => _health, health => _health = health), new DebugNumber("Heroes who keep theirs", 0, MostHeroes, () => _unhurt, amount => _unhurt = amount),
                    new DebugButton("Give it to the others", () => Do(() => machines.Cheat_SetUnitsHealth(_unhurt, _health))) { Note = "Never more than they can have." },
                    new DebugButton("Only so many as needed", () => Do(machines.Cheat_ReduceToMinUnits)) { Note = "All other heroes of the run fall." },
                    new DebugButton("Enemies as the content has them now", () => Do(() => machines.Cheat_RecalculateEnemies(null))) { Note = "All of the run, unhurt." },
                ],
            ];
        }
    }

    /// <summary>
    /// TokensOf takes the wanted total, but the cheat takes a difference, so the current amount is
    /// subtracted at the time of the change: going from 3 to 10 passes 7, going from 3 to 0 passes
    /// -3. Live events without tokens of their own are left out.
    /// </summary>
    private IEnumerable<DebugElement> Tokens =>
    [
        new DebugHeading("Battle tokens"), TokensOf("the arena", Player.pvpProgression.GetBattleTokenProgression()),
        .. Local.Data.liveEvents.liveEvents.Select(it => (Id: it.liveEventId, Tokens: Player.LiveEventsStaminaProgression.GetStaminaProgression(it.liveEventId)))
            .Where(it => it.Tokens != null).Select(it => TokensOf(it.Id.GetStringValue()!, it.Tokens!)),
    ];

    /// <summary>Changes the tokens of a mode, as its page looks different without any.</summary>
    private DebugNumber TokensOf(string mode, IAbstractStaminaProgression tokens) => new(
        $"Tokens of {mode}", 0, Math.Max(1, tokens.GetMaxAmount()), tokens.GetCurrentAmount, amount => Do(() => tokens.Cheat_ChangeStamina(amount - tokens.GetCurrentAmount())));

    private IEnumerable<DebugElement> Points => Local.Data.liveEvents.liveEvents.SelectMany(liveEvent =>
    {
        var name = liveEvent.liveEventId.GetStringValue();
        // The battle pass is tested first and ends the search, so an event that also has a track
        // of rewards gets only these two buttons.
        if (liveEvent.GetComponent<BattlePassEventModuleData>() != null)
            return
            [
                new DebugButton($"Give {name}", () => Do(() => new BattlePassModel(liveEvent.liveEventId, Player.BattlePassProgression).CheatAddScore(Typed))),
                new DebugButton($"Claim all of {name}", () => Do(() => Player.BattlePassProgression.CheatClaimAllPending(liveEvent.liveEventId))),
            ];
        // A track counts only if the player has progress on it, otherwise the event adds nothing
        // to the sheet.
        return liveEvent.GetComponent<TieredProgressRewardsEventModuleData>()?.uuid is not { } track || !Player.TieredProgressRewardsProgression.TryGetCurrentProgress(track, out _) ? Array.Empty<DebugElement>() :
        [
            new DebugButton($"Give {name}", () => Do(() =>
            {
                // The progress is read again at the tap, as it may have changed since the sheet
                // was built. The cheat sets a total, so the typed number is added first: 40 points
                // and 100 typed give 140.
                if (Player.TieredProgressRewardsProgression.TryGetCurrentProgress(track, out var points)) Player.TieredProgressRewardsProgression.CheatSetProgress(track, points + Typed);
            })),
        ];
    });

    /// <summary>The progress of summons, whose rewards belong to no event.</summary>
    private IEnumerable<DebugElement> Summons => !Player.TieredProgressRewardsProgression.TryGetCurrentProgress(TieredProgressRewardInstances.SummoningProgressComponentUuid, out _) ? [] :
    [
        new DebugNumber("Summons that count for the next reward", 0, MostSummons, () => Player.LootProgression.GetSummoningProgress()?.progress?.currentTierSummoningCount ?? 0,
            summons => Do(() => Player.TieredProgressRewardsProgression.CheatSetProgress(TieredProgressRewardInstances.SummoningProgressComponentUuid, summons))),
    ];

    /// <summary>
    /// Here the typed number is handed over as it is, to set the points or the pool, and isn't
    /// added to the present value as in Points. The two settings of the group replace
    /// Menus.MatchGroup with a copy in which one value differs, so the other is kept.
    /// </summary>
    private IEnumerable<DebugElement> LiveMatches => !Duels.TryGetVisibleLiveEvent(out _, out _, out _) ? [] :
    [
        new DebugHeading("Live matches"), new DebugButton("Set the points", () => Do(() => Duels.CheatSetPoints(Typed))), new DebugButton("Set what can be won back", () => Do(() => Duels.CheatSetRedemptionPool(Typed))),
        new DebugButton("Forget what was bought", () => Do(Duels.CheatResetRedemptionTokenPurchaseTier)),
        new DebugInput("Meet only the group", () => Menus.MatchGroup.Group, group => Menus.MatchGroup = Menus.MatchGroup with { Group = group }),
        new DebugToggle("Even with other rules", () => Menus.MatchGroup.IgnoresRules, ignores => Menus.MatchGroup = Menus.MatchGroup with { IgnoresRules = ignores }),
    ];

    private ISyncPvpProgression Duels => Player.SyncPvpProgression;
    /// <summary>
    /// No text, letters or a number too large for an int give 100. A typed 0 stays 0, and a
    /// negative number stays negative.
    /// </summary>
    private int Typed => int.TryParse(_points, out var points) ? points : Plenty;

    /// <param name="battles">The number of battles in each tier.</param>
    private (int Tier, int Battle) Find(List<int> battles)
    {
        // From here on the count starts at 0, and a number beyond the last battle means the last.
        // With tiers of 3, 5 and 4 battles, 6 gives 5 and 20 gives 11.
        var left = Math.Min(_battle, battles.Sum()) - 1;
        // Each step takes off the battles of the tier it leaves, then moves on. In the same
        // example 5 isn't below 3, so 2 remain for the second tier, and the result is tier 1,
        // battle 2, both counted from 0.
        for (var tier = 0; tier < battles.Count; left -= battles[tier++])
            if (left < battles[tier]) return (tier, left);
        // Reached if there are no tiers at all.
        return (0, 0);
    }

    private void Do(Action change)
    {
        // Runs before the refresh, so that the menus are refreshed with the new progress.
        change();
        Menus.Refresh();
    }
}
