/*
 * Opens the result screens of several game modes, each on a sheet of its own, with numbers that a
 * user can change by hand. The private fields hold these numbers and switches; the debug controls
 * read and write them, and the openers in Sheets turn them into the data a screen expects. An
 * opener creates its screen, initializes it with the services it needs, and only then shows it.
 * The guild war adds its server data by a coroutine after that, while the event's live match hands
 * over a task, so both can show waiting, an answer or silence.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows the results of game modes with a screen of their own.</summary>
internal sealed class ModeEndPage : EndScreenPage
{
    public override string Name => "modeends";
    public override int Order => 62;

    /// <summary>The points for all feats of a run.</summary>
    private const int FeatsScore = 350;

    /// <summary>By how many percent the enemies are weaker after the player's attempt.</summary>
    private const int WeakerByAttempts = 12;

    /// <summary>The health of the enemies: one is hurt, one untouched, and the others show very small values.</summary>
    private static readonly (int Left, int Max, int Damage)[] _enemiesOfWar = [(338, 747, 409), (747, 747, 0), (0, 500, 0), (2, 200, 0), (1, 1, 0)];

    /// <summary>The number of sources of points: four medals and four rarities.</summary>
    private const int SurvivalSources = 8;

    /// <summary>The enemies, with the number of each kind.</summary>
    private static readonly (string Id, int Amount)[] _enemies = [("skorrKrawlik", 3), ("vethruQuellor", 1), ("azvarMarrowin", 2)];

    /// <summary>
    /// Places and rating are gains, so the negative defaults show a loss: 13 places down and 18
    /// points fewer. The two health values are percentages of _full, not amounts.
    /// </summary>
    private int _lateness, _heroes = 5, _rising = 1, _loot = 8, _waves = 5, _feats = 4, _before = 65, _after = 27, _full = 48_000, _best = 1840, _score = 2000, _places = -13, _rating = -18;
    private bool _isLost, _isFinished, _isNew, _isOver, _isUnheard, _hasMachine = true, _isLightning = true, _hasMoreXp, _hasMoreGold;

    protected override bool ControlsAll => true;

    /// <summary>
    /// Each control holds no value of its own: one lambda reads the field and the other writes it.
    /// A new setting therefore needs a field, a control here and a use in Sheets.
    /// </summary>
    protected override DebugElement[] Controls =>
    [
        new DebugToggle("Lost", () => _isLost, to => _isLost = to), new DebugToggle("With it all is done", () => _isFinished, to => _isFinished = to) { Note = "The boss, and the tier of the beach if no health is left after it." },
        new DebugNumber("Heroes", 0, 20, () => _heroes, to => _heroes = to), new DebugNumber("Rising in level", 0, 20, () => _rising, to => _rising = to),
        new DebugNumber("Loot", 0, 30, () => _loot, to => _loot = to), new DebugToggle("With a machine", () => _hasMachine, to => _hasMachine = to),
        new DebugNumber("Seconds until the server answers", 0, 9, () => _lateness, to => _lateness = to) { Note = "After a guild war or a live match." },
        new DebugToggle("Not weakened by attempts before", () => _isNew, to => _isNew = to) { Note = "The enemies of a guild war." },
        new DebugToggle("At lightning speed", () => _isLightning, to => _isLightning = to) { Note = "In the linear hero event." },
        new DebugNumber("Waves", 0, 12, () => _waves, to => _waves = to), new DebugNumber("Feats of survival", 0, 12, () => _feats, to => _feats = to),
        new DebugNumber("Health before, in percent", 0, 100, () => _before, to => _before = to) { Note = "Of the guild's boss, or of the keeper of a chest at the beach." },
        new DebugNumber("Health after it", 0, 100, () => _after, to => _after = to), new DebugNumber("Whole health", 1, 500_000, () => _full, to => _full = to),
        new DebugNumber("Best score of survival so far", 0, 10_000, () => _best, to => _best = to), new DebugNumber("Score without feats", 0, 10_000, () => _score, to => _score = to),
        new DebugNumber("Places gained in live matches", -99, 99, () => _places, to => _places = to), new DebugNumber("Points gained there", -200, 200, () => _rating, to => _rating = to),
        new DebugToggle("Their event is over", () => _isOver, to => _isOver = to),
        new DebugToggle("The server does not answer", () => _isUnheard, to => _isUnheard = to),
        new DebugToggle("More experience", () => _hasMoreXp, to => _hasMoreXp = to) { Note = "By a live event." },
        new DebugToggle("More gold", () => _hasMoreGold, to => _hasMoreGold = to) { Note = "By another one." },
    ];

    /// <summary>
    /// Modifiers and Events are computed at each read, so an opener gets what the toggles say at
    /// that moment.
    /// </summary>
    private List<AModifier> Modifiers => MoreExperience(_hasMoreXp);
    private ILiveEventsProgression Events => MoreGold(_hasMoreGold);

    /// <summary>
    /// Multiplies before it divides, since percent / 100 alone would be 0 for anything below 100.
    /// With the defaults, 48,000 * 65 / 100 gives 31,200; fractions are cut off. At 500,000, the
    /// upper end of the control, the product stays far inside the range of int.
    /// </summary>
    private int Health(int full, int percent) => full * percent / 100;

    /// <summary>
    /// After a defeat the whole team has fallen. After a victory the number of fallen is capped by
    /// the team size, so a sheet that asks for 2 gets 1 when _heroes is 1.
    /// </summary>
    private (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) Fighters(int dead, bool machine = false) => Results(_heroes, _isLost ? _heroes : Math.Min(dead, _heroes), machine, _rising);

    /// <summary>
    /// Keeps the first _loot rewards, and a reward for a lightning victory even beyond that limit,
    /// so that a small loot does not hide it. The second part asks for as many more as _loot
    /// exceeds UsualLoot; that number is negative for a smaller loot, which MoreLoot has to accept.
    /// </summary>
    private LootResult Gains(bool large = true, bool lightning = false) => new() { Rewards = [.. Loot(lightning, large).Rewards.Where((it, i) => i < _loot || it.Source == LootSource.LightningVictory), .. MoreLoot(_loot - UsualLoot)] };

    protected override (string Title, Action<MenuSystems> Open)[] Sheets =>
    [
        ("Guild boss", menus => { var it = Create<GuildBossBattleEndScreen>(menus); it.Init(menus.TooltipManager, Events, null, null, null, Tokens);
            // The two amounts after the whole health are the health before the fight and the part
            // of it taken away. By default that is 31,200 and 65 - 27 = 38 percent, or 18,240.
            // With _isFinished the second equals the first, so nothing is left. Math.Max keeps it
            // from going negative when the health after is set above the health before.
            it.Show("UI/GuildBossBattleEndScreen_Title_2", "UI/GuildBossBattleEndScreen_Subtitle_2", "skorrWarden", _full, Health(_full, _before),
                Health(_full, _isFinished ? _before : Math.Max(0, _before - _after)), "Dragon", Fighters(2, _hasMachine), Gains(large: false).Rewards, !_isLost, true, Close, Close, Close, Modifiers); }),
        ("Guild war", menus => { var it = Create<GuildWarsBattleEndScreen>(menus); it.Init(menus.TooltipManager, Events, null, null, null);
            // Shows the enemies with their health before the weakening, and damage as a negative
            // change, such as -409 for the first one. The weakened values follow with the late
            // data below, from the same table, so both steps agree.
            it.Show(new(!_isLost, false, Fighters(2), "Morwen", AvatarData.CreateDefault(), 1235, 1499, 0, _isNew ? 0 : 1, WeakerByAttempts, [.. _enemiesOfWar.Select(it => new GuildWarsWarZoneUnitWidget.ViewDataBeforeAttemptDebuff(
                new(Unit("vethruQuellor"), it.Max, it.Left, false), null, -it.Damage))], null, Close, null, null, null, Modifiers));
            // The choice between silence and data is made here, when the coroutine is created;
            // only the call waits. _isNew leaves out the whole block about weakened enemies,
            // matching the count of 0 attempts passed to Show above.
            it.Run(AnswerLate(_isUnheard ? it.ShowNoAnswer : () => it.ShowAsyncData(new(new("Iron Oath", "Black Tide", "Shield", "Skull", 12000, 32352, GainedFriendlyScore: 900, AverageScorePerBattle: 2000), new(900, new(500)), new(35),
                _isNew ? null : new(2, WeakerByAttempts, [.. _enemiesOfWar.Select(it => new AttemptDebuffUnitInfo(null, it.Max, Weaken(it, it.Max), it.Left, Weaken(it, it.Left)))]))))); }),
        ("Linear hero event", menus =>
            { var it = Create<LinearHeroEventBattleEndScreen>(menus); it.Init(Tokens, null, Answers.Create<ILinearHeroEventProgression>((_, _) => true), Events, null, null, Answers.Create<IAdsProgression>());
            // Only the first objective is listed as reached further down, so its 20 points count
            // in the total and the 10 of the other do not.
            BattleObjective safe = new() { ObjectiveType = BattleObjectiveType.NoDamageTakenByAnyHero, Score = 20 }, faction = new() { ObjectiveType = BattleObjectiveType.Faction, ObjectiveTarget = "Skorrani", Score = 10 };
            // A lost battle cannot be won at lightning speed. The result is used for the loot, the
            // screen's flag and the score, so the three agree.
            var isLightning = _isLightning && !_isLost;
            // The total is written by hand and has to equal its parts: 20 for two stars at 10
            // each, 20 for the reached objective, and 8 for lightning, which makes 48, or 40
            // without it.
            it.Show(Fighters(1).Heroes, Gains(large: false, isLightning), _isLost ? 0 : 2, !_isLost, isLightning, 2, new(new() { ScoreForEachStar = 10, ScoreForNoDamageTakenByAnyHero = 9, ScoreForLightningVictory = 8 }, [safe, faction],
                new() { ScoreForStars = 20, ScoreForLightningVictory = isLightning ? 8 : 0, TotalScore = isLightning ? 48 : 40, ScoreForBattleObjectives = [safe] }, 20, 100), Close, Close, Modifiers); }),
        ("Legendary event", menus => { var it = Create<LegendaryEventBattleEndScreen>(menus); it.Init(Events, null, null, null, null);
            BattleObjective ace = new() { ObjectiveType = BattleObjectiveType.Acing, Score = 5 }, alone = new() { ObjectiveType = BattleObjectiveType.UseNoSummons, Score = 5 };
            // The three objectives cover three states: completed earlier, completed just now, and
            // still open. The points have to add up as well: 9 for kills, 5 for the high score and
            // 5 for objectives make the 19 earned, and 32 held with 18 remaining make the maximum
            // of 50.
            it.Show([new() { Objective = ace, IsCompleted = true }, new() { Objective = alone, WasJustCompleted = true }, new() { Objective = new() { ObjectiveType = BattleObjectiveType.HasNoRangedAttack, Score = 5 } }], new()
                {
                    maxKillPoints = 20, maxHighscorePoints = 20, currentKillPoints = 4, newKillPoints = 9, killPointsEarned = 9, currentHighscorePoints = 9, highscorePointsEarned = 5, objectivesPointsEarned = 5,
                    scorePointsEarned = 19, remainingScorePoints = 18, maxScorePoints = 50, currentScorePoints = 32,
                }, _isLost ? BattleEndReason.EnemyWon : BattleEndReason.PlayerWon, Fighters(2).Heroes,
                [.. Enumerable.Range(0, 3).Select(i => new WaveState(i, i * 2 + 1, null, [new(Unit("skorrKrawlik"), 3, i < 2 ? 3 : 1, 1)]))], Close, Modifiers); }),
        ("Treasure beach", menus => { var it = Create<TreasureBeachBattleEndScreen>(menus); it.Init(Tokens, null, Events, null, null);
            // Remaining health decides the status first, so _isFinished has an effect only when
            // _after is 0. Unlike the guild boss, this screen gets the health after the battle
            // itself, by default 27 percent, or 12,960.
            it.Show(new() { fullProgress = _full, progressAtStartOfBattle = Health(_full, _before), progressAfterBattle = Health(_full, _after), Status = _after > 0
                ? TreasureBeachEndResult.TreasureBeachStatus.BattleHasProgressLeft : _isFinished ? TreasureBeachEndResult.TreasureBeachStatus.TierCompleted : TreasureBeachEndResult.TreasureBeachStatus.BattleCompleted, TierIndex = 1, IsWon = !_isLost, Rewards = Gains().Rewards }, Fighters(1).Heroes, Close, Close, Modifiers); }),
        ("Waves", menus => { var it = Create<WavesBattleEndScreen>(menus); it.Init(Events, null, null, null);
            // Wave i starts at i * 3, so at 0, 3, 6 and so on. Waves with an even index have their
            // gems already collected, and the gold grows by 20 a wave, from 20. With _waves at 0
            // the list is empty.
            it.Show(!_isLost, Fighters(3).Heroes, Enumerable.Range(0, _waves).Select(i => new WaveState(i, i * 3, 8, [.. _enemies.Select(enemy => new WaveUnitState(Unit(enemy.Id), enemy.Amount, i < 2 ? enemy.Amount : 0, 10))],
                new(Possible(ResourceType.gems, 5), IsAlreadyCollected: i % 2 == 0), Possible(ResourceType.gold, 20 * (i + 1)))), Gains().Rewards, Close, Modifiers); }),
        ("Survival", menus => { var it = Create<SurvivalBattleEndScreen>(menus); it.Initialize(Events, null, null, null, Answers.Create<ILiveEventsStaminaProgression>((_, _) => Tokens));
            // The second score adds the fixed FeatsScore, whatever number of feats is listed:
            // 2,000 becomes 2,350. The sources of loot run through eight consecutive enum values
            // from SurvivalMedalBronze, so the ninth reward has the first source again; this
            // relies on the order of the enum. From the eighth reward on, an experience book
            // replaces the usual reward.
            it.Show(new(new("survival"), "", _best, _score, _score + FeatsScore,
                [.. Enumerable.Range(0, _feats).Select(i => new SurvivalBattleEndAchievementWidget.ViewData(null, $"wave_{i}", title => KalnLocalization.Waves.WaveTitle(title, i), 300 + i * 190, i))],
                Fighters(2), new() { Rewards = [.. Gains().Rewards.Select((it, i) => new LootReward { Reward = i < 7 ? it.Reward : Reward.ForXpBook("xpBookRare", 1), Source = LootSource.SurvivalMedalBronze + i % SurvivalSources })] }, false, new Closing(), Modifiers)); }),
        ("Live match of the event", menus => { var it = Create<SyncPvpEventBattleEndScreen>(menus); it.Init(Events, null, null, null);
            // Task.FromCanceled needs a token that is already cancelled, hence new(true).
            // Otherwise the defaults give place 120 + 13 = 133, score 1,510 - 18 = 1,492 and a
            // pool of 10 + 18 = 28. Points won leave the pool at 10, as only a loss feeds it.
            it.Show(!_isLost, !_isOver, Fighters(2, _hasMachine), Opponent,
                _isUnheard ? Task.FromCanceled<FinishSyncPvpEventLocationLeaderboardUpdateResponseDto>(new(true))
                : AnswerAfter(_lateness, new FinishSyncPvpEventLocationLeaderboardUpdateResponseDto { previousPosition = 120, currentPosition = 120 - _places, previousScore = 1510, currentScore = 1510 + _rating, previousRedemptionPool = 10,
                    currentRedemptionPool = 10 + Math.Max(0, -_rating) }),
                SyncPvpMatchType.Ranked, SyncPvpRuleSet.Deathmatch, Close, Close, Modifiers);
            ShowScore(it); }),
        ("Live match", menus => { var it = Create<SyncPvpBattleEndScreen>(menus); it.Init(null); it.Show(!_isLost, Fighters(1), Opponent, Close); ShowScore(it); }),
        ("Machines of war", menus => { var it = Create<MachinesOfWarEventBattleEndScreen>(menus); it.Init(Events, null, null, null, null);
            // Apart from the two toggles for live events, the controls have no effect here. The
            // five units get 0, 20, 40, 60 and 80 as their health value, to show bars at different
            // lengths.
            it.Show(new(false, false, 5, Results(5, 5), [.. Enumerable.Range(0, 5).Select(i => new UnitModelWithHealth(Unit("vethruQuellor"), 100, i * 20, true))], new(Unit("gunMachine", isMachine: true), 0, true),
                LootResult.Empty(), 0, true, Close, Close, Modifiers,
                new() { ["sarmaAlmoric"] = [MachineOfWarEventEnhancementType.Heal, MachineOfWarEventEnhancementType.LifeSteal] })); }),
    ];

    /// <summary>Returns the health after the attempt. Fallen enemies do not get weaker.</summary>
    private static int Weaken((int Left, int Max, int Damage) enemy, int health) => enemy.Left == 0 ? health : (int)MathF.Round(health * (100 - WeakerByAttempts) / 100f);

    /// <summary>
    /// Equal minimum and maximum make the amount exact instead of a range.
    /// </summary>
    private static PossibleReward Possible(ResourceType type, int amount) => new() { Reward = Reward.ForResource(type, amount), MinAmount = amount, MaxAmount = amount };

    /// <summary>
    /// Reads _lateness when the coroutine starts to run. At 0 there is no wait, and the answer
    /// comes in its first step.
    /// </summary>
    private IEnumerator AnswerLate(Action answer)
    {
        if (_lateness > 0) yield return new WaitSeconds(_lateness);
        answer();
    }

    /// <summary>
    /// Keeps the score in line with the outcome: 1 to 5 for a defeat and 5 to 3 for a victory. Both
    /// sheets of live matches call it after Show.
    /// </summary>
    private void ShowScore(ASyncPvpBattleEndScreen screen) => screen.ShowScore(_isLost ? BattleEndReason.EnemyWon : BattleEndReason.PlayerWon, _isLost ? 1 : 5, _isLost ? 5 : 3);

    private static BattleEndScreen.PvpBattleEndResult Opponent => new() { PlayerName = "Aldery", Avatar = AvatarData.CreateDefault() };

    /// <summary>
    /// Answers by the name of the member that is asked for: 2 tokens of 5, with the next one in 1
    /// hour and 24 minutes. Names that are not listed get null, so a screen that starts to use
    /// another member may need a case here.
    /// </summary>
    private static ILinearHeroEventBattleTokenProgression Tokens => Answers.Create<ILinearHeroEventBattleTokenProgression>((question, _) => question switch
    {
        nameof(IAbstractStaminaProgression.CanSpendDefaultAmount) or nameof(IAbstractStaminaProgression.IsRegenerating) => true, nameof(IAbstractStaminaProgression.GetCurrentAmount) => 2,
        nameof(IAbstractStaminaProgression.GetMaxAmount) => 5, nameof(IAbstractStaminaProgression.TimeUntilNextIncrease) => new TimeSpan(1, 24, 0), _ => null,
    });

    /// <summary>Closes the result with both buttons, for a screen that asks for a single object with both answers.</summary>
    private sealed class Closing : SurvivalBattleEndScreen.ICallbacks
    {
        public void OnContinue() => Close();
        public void OnRetry(Vector3 position) => Close();
    }
}
