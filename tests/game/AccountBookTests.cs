/*
 * Plays the game through its progression classes and keeps a second reckoning of what the player
 * should own. Keep lets a Bookkeeper take random steps: each picks a deed, the deed tells the game
 * what to do and books what it should cost and give, and Compare sets that book against a fresh
 * count. Kill opens the player again from its folder and expects what the last Write left there.
 * The test of power failures uses the same deeds with chosen seeds, and copies the folder at each
 * change on the disk.
 */
using System.Text;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>
/// A player does whatever can be done, at random, mostly twice in a row, on a line that loses, delays and repeats, and the game is killed again and again.
/// Beside it somebody keeps a plain account book, and both must agree after each step.
/// </summary>
public sealed class AccountBookTests
{
    [Theory, InlineData(1), InlineData(2), InlineData(3), InlineData(4)]
    public void WhatIsPaidAndWhatIsGivenIsBookedOnce(int seed) => Keep(seed, 300);

    /// <param name="movesAllClocks">Events, daily attempts and the like go by the clock of the whole process.</param>
    internal static void Keep(int seed, int steps, bool movesAllClocks = false)
    {
        var folder = Directory.CreateTempSubdirectory("kaln-book").FullName;
        Bookkeeper keeper = new(GameContent.Load(Folders.Content), folder, seed, movesAllClocks);
        // After 300 steps, more than 15 kinds of deeds must have worked, and more than 75 in all.
        // Raising the number of steps raises the second bound with it.
        for (var i = 0; i < steps; i++) keeper.Step();
        // Somebody who can do nothing any more proves nothing.
        Assert.True(keeper.Done.Count > 15 && keeper.Done.Values.Sum() > steps / 4, keeper.ToString());
        // Reached only when everything holds, so a failed run leaves its folder behind.
        Directory.Delete(folder, true);
    }

    /// <summary>The power fails at each moment at which the game changes anything on the disk. What somebody does has then happened wholly, or not at all, even while the disk is read-only.</summary>
    [Theory, InlineData("BuyFromMerchant"), InlineData("BuyOffer"), InlineData("BuyProduct"), InlineData("Summon"), InlineData("ClaimQuest")]
    public void APowerFailureLosesNothingAndGivesNothingTwice(string deed)
    {
        var (folder, seed) = (Directory.CreateTempSubdirectory("kaln-power").FullName, 0);
        var content = GameContent.Load(Folders.Content);
        var keeper = Open("player");
        // Won battles, money and a new start come first, so that the deeds have something to claim
        // and something to buy.
        MadeUpPlayer.WinBattles(keeper.Player, 12);
        foreach (var type in (ResourceType[])[ResourceType.gold, ResourceType.gems]) keeper.Player.Progression.resourceProgression.AddResourceLocally(type, 100_000, ignoreResourceCap: true);
        Do(keeper, "FindMoney");
        // Some merchants come only with the next start.
        keeper = Open("player");
        List<string> moments = [];
        var before = Have(keeper);
        // Called whenever the game is about to change the disk or does so. Each call copies the
        // player's files as they stand into a folder named by a running number, beginning with 0,
        // so each copy is what a failure at that moment would leave.
        AtomicFile.Changing = () =>
        {
            moments.Add($"{moments.Count}");
            Directory.CreateDirectory(Path.Combine(folder, moments[^1]));
            // Overwriting is needed because each try counts from 0 again and finds the folders of
            // the try before.
            foreach (var file in Directory.GetFiles(Path.Combine(folder, "player"))) File.Copy(file, Path.Combine(folder, moments[^1], Path.GetFileName(file)), overwrite: true);
        };
        // Not each number draws something that can be had now.
        for (var tries = 0; tries < 50 && Have(keeper) == before; tries++)
        {
            // A new number each time, since the deed draws its choices from it. The moments of a
            // try that changed nothing are dropped, so in the end the list belongs to the try that
            // worked.
            seed++;
            moments.Clear();
            Do(keeper, deed);
        }
        // Taken away before anything else is opened, or the starts below would go on copying the
        // player's folder and adding moments while the list is being walked.
        AtomicFile.Changing = null;
        var once = Have(keeper);
        Assert.NotEqual(before, once);
        Assert.True(moments.Count > 3);
        Assert.All(moments, moment =>
        {
            // Each copy is opened twice, first with every change to the disk refused and then with
            // writing allowed. The refused start comes first, so that it meets the folder as the
            // failure left it.
            foreach (var refuse in (Action?[])[() => throw new IOException("The disk is read-only."), null])
            {
                AtomicFile.Changing = refuse;
                try
                {
                    var again = Open(moment);
                    Assert.Null(again.Player.Recovery);
                    // Only two states are allowed, the one before the deed and the one after it.
                    // Payment without goods, or goods without payment, matches neither.
                    Assert.Contains(Have(again), (string[])[before, once]);
                }
                finally { AtomicFile.Changing = null; }
            }
        });
        Directory.Delete(folder, true);

        // The same seed for each opening, and a calm line, so that two openings can differ only by
        // what lies in their folders.
        Bookkeeper Open(string name) => new(content, Path.Combine(folder, name), seed: 1, movesAllClocks: false, isCalm: true);

        // A good that nobody has paid must still be for sale.
        static string Have(Bookkeeper keeper) => string.Join(", ", keeper.Count().Select(it => $"{it}").Concat(
            keeper.Player.Progression.productsProgression.GetPurchasableProducts().GetProducts().OfType<MerchantShopProduct>().Select(it => $"{it.productId} {it.purchasesLeft}").Order(StringComparer.Ordinal)));

        void Do(Bookkeeper keeper, string deed)
        {
            // Finds the deed by the name of its method, so renaming a deed means changing the test
            // data as well. The three updates run while the hook is still set, so what they change
            // on the disk counts among the moments.
            keeper.Do(keeper.Deeds.First(it => it.Method.Name == deed), seed);
            for (var i = 0; i < 3; i++) keeper.Player.Update();
        }
    }

    /// <summary>
    /// Plays and books at once. A deed must read prices before it acts, since acting may change
    /// them, book through Pay, Get or Book only what the game says has happened, and then call Did
    /// and usually Compare. The names in the book must be spelled exactly as Count spells them, or
    /// the same thing shows up as two differences.
    /// </summary>
    internal sealed class Bookkeeper
    {
        private static readonly TrackPurchaseLocationConcern _concern = new(null);
        private static readonly IBattleStatisticQuery _statistics = Placeholder.Of<IBattleStatisticQuery>();

        private readonly GameContent _content;
        private readonly string _folder;
        private readonly int _seed;
        /// <summary>
        /// Decides the luck of the line, apart from the dice, so that the number of messages sent
        /// does not change which deeds are drawn. Null means a calm game.
        /// </summary>
        private readonly Random? _fate;
        /// <summary>
        /// Not readonly, because Do starts it anew for each deed.
        /// </summary>
        private Random _dice;
        private readonly TestClock _clock = new(new(2030, 1, 1, 12, 0, 0, DateTimeKind.Utc));
        private readonly TestRandom _random = new();
        private readonly List<string> _lately = [];
        private readonly List<Action> _actions;
        private readonly bool _movesAllClocks;
        private LocalPlayer _player = null!;
        private double _seconds;

        /// <summary>What the player must have now, and what the file said last.</summary>
        private SortedDictionary<string, long> _book = [], _written = [];

        /// <summary>How often something worked.</summary>
        public readonly SortedDictionary<string, int> Done = [];

        /// <param name="isCalm">The line is good, and the game lives on.</param>
        public Bookkeeper(GameContent content, string folder, int seed, bool movesAllClocks, bool isCalm = false)
        {
            (_content, _folder, _seed, _dice, _fate, _movesAllClocks) = (content, folder, seed, new(seed), isCalm ? null : new(seed), movesAllClocks);
            // Opens the guilds from power level 1. It changes the content that was handed in, so
            // others who use the same object see it too, and it must come before Start reads the
            // content.
            content.Config.globalValues.guildsUnlockRequirements = new() { ["PowerLevel"] = 1 };
            // Sets the player, which Count needs. The two counts after it give two separate
            // dictionaries, so that booking in one does not touch the other.
            Start();
            (_book, _written) = (Count(), Count());
            // A deed listed more often is drawn more often: Fight has 4 of 46 places. The order
            // counts as well. Deeds leaves out the last entry, so the one that kills must stay at
            // the end, and any change to the list alters what each seed plays.
            _actions =
            [
                Fight, Fight, Fight, Fight, Raid, OpenStarChest, TakePowerLevel, TakeLoginBonus, ClaimQuest, TakeQuestLevel, ClaimAchievement, Summon, TakeSummoningReward, BuyProduct, BuyFromMerchant,
                BuyOffer, BuyEnergy, ImproveHero, ImproveHero, ImproveHero, TrainHero, ReadBook, CraftUpgrade, CraftResource, ImproveItem, WearItem, MeltItem, Forge, ReadLetter, ChooseDraft, ClaimEventReward,
                WalkHeroesRoad,
                FightInEventCampaign, HoldOut, FightWaves, FightBeach, GoToGuild, GoToGuild, HuntBoss, HuntBoss, ShareInGuild,
                FindMoney, LetTimePass, Write, Write, () => { if (_dice.Next(2) == 0) Kill(); },
            ];
        }

        public LocalPlayer Player => _player;
        public DateTime Now => _clock.Now;

        /// <summary>All that the player can do.</summary>
        public IEnumerable<Action> Deeds => _actions.Where(it => it != Write).DistinctBy(it => it.Method.Name).SkipLast(1);

        /// <summary>Goes the same way whatever was drawn before it.</summary>
        public void Do(Action deed, int seed)
        {
            // All three sources of chance are set back, the shared one, the dice of the deeds and
            // the random numbers of the game, so the same deed and seed draw the same whatever
            // went before.
            Seeds.Repeat(seed);
            _dice = new(seed);
            _random.BeginAnew(seed);
            deed();
            Settle();
            _player.Update();
            // Takes what there is as the new book, so that the next deed begins level.
            _book = Count();
        }

        /// <summary>
        /// Asks the field each time, because Start replaces the player. A progression held in a
        /// variable across Kill would belong to the game that has ended.
        /// </summary>
        private UserProgression P => _player.Progression;
        public override string ToString() => $"seed {_seed}: {string.Join(", ", Done.Select(entry => $"{entry.Value} x {entry.Key}"))}";

        private void Start()
        {
            // The clock is set before the player is made, so that nothing is loaded under the
            // wrong time, and once more in the player's own data when that exists.
            if (_movesAllClocks) TimeManager.SetTimeTravel(0, _clock.Now);
            // Now moves on by 0.01 at each question, so 100 questions make a second, and waits
            // that go by it end without real waiting.
            _player = new(_content, _folder, new(Time: _movesAllClocks ? null : _clock, Random: _random, Now: () => _seconds += 0.01));
            if (_movesAllClocks) _player.Data.debug.SetTimeTravel(0, _clock.Now);
            // Laid around the line before the first Settle, so that even the first connection goes
            // over the bad line.
            if (_fate != null) _player.Services.webSender.Line = line => new BadLine(line, _fate);
            Settle();
            P.FeatureUnlocker.ForceDownloadDLC();
            P.productsProgression.FetchMerchantProductsIfNeeded();
            Settle();
        }

        /// <summary>
        /// Updates until the services are connected and neither synchronizing nor held up by an
        /// unreachable server. Losses on the bad line are thereby tried again rather than taken for
        /// failures. It costs nothing when all is quiet already, and the bound keeps a line that
        /// never comes back from hanging the test.
        /// </summary>
        private void Settle()
        {
            var services = (_player.Progression, _player.Services).Services;
            for (var i = 0; i < 100_000 && (!services.IsConnected() || services.GetSyncStatus() is SyncStatus.Synchronizing or SyncStatus.ErrorReachingServer); i++) services.Update();
            Assert.True(services.IsConnected());
        }

        public void Step()
        {
            var action = _actions[_dice.Next(_actions.Count)];
            // Noted before the deed runs, so that a comparison failing inside it names it too.
            _lately.Add(action.Method.Name);
            action();
            // Late answers come in between.
            for (var i = _dice.Next(4); i > 0; i--) _player.Services.Update();
            // Between none and three updates have passed by now, so an answer that comes late must
            // agree with the book as well.
            Compare("after");
        }

        private void Compare(string when)
        {
            var have = Count();
            // Names from both sides are compared, and a missing one counts as 0. When the last 5
            // gold are spent, the book says 0 while Count has no entry at all, and the two still
            // agree.
            var wrong = have.Keys.Union(_book.Keys).Where(name => have.GetValueOrDefault(name) != _book.GetValueOrDefault(name)).ToList();
            if (wrong.Count == 0) return;
            StringBuilder text = new($"seed {_seed}, step {_lately.Count}, {when} {string.Join(", ", _lately.TakeLast(6))}:");
            foreach (var name in wrong) text.Append($"\n{name}: there are {have.GetValueOrDefault(name)}, and should be {_book.GetValueOrDefault(name)}");
            Assert.Fail(text.ToString());
        }

        /// <summary>Everything that can be counted.</summary>
        public SortedDictionary<string, long> Count()
        {
            // Ordinal order makes the text of a count the same in each culture, which matters
            // where two counts are compared as text. Energy is entered even at 0, because deeds
            // read that entry directly.
            SortedDictionary<string, long> held = new(StringComparer.Ordinal) { ["energy"] = P.staminaProgression.GetCurrentAmount() };
            foreach (var category in Enum.GetValues<ResourceCategory>())
                if (category != ResourceCategory.Unknown)
                    foreach (var (id, amount) in P.resourceProgression.GetAllAmountsOfCategory(category)) Add($"{category} {id}", amount);
            foreach (var upgrade in P.UpgradeProgression.GetUpgrades()) Add($"upgrade {upgrade.Id}", upgrade.GetAmount());
            foreach (var book in P.consumablesProgression.GetAllXpBooks()) Add($"book {book.Id}", book.GetAmount());
            foreach (var item in P.itemProgression.GetAllInventoryItems()) Add($"item {item.ConfigId.GetStringValue()}", item.Amount);
            // Worn items are added to those in the inventory. With two of a kind and one put on, 1
            // and 1 still make 2, which is why WearItem books nothing.
            foreach (var hero in P.UnitProgression.GetUnlockedUnitIds())
            {
                Add($"hero {hero}", 1);
                foreach (var worn in P.UnitProgression.GetItemsOfUnit(hero)) Add($"item {P.itemProgression.GetItem(worn.ItemId)!.ConfigId.GetStringValue()}", 1);
            }
            return held;

            void Add(string name, long amount)
            {
                // Adds to what is there, as the same kind of item can be found in several places,
                // and leaves zeros out.
                if (amount != 0) held[name] = held.GetValueOrDefault(name) + amount;
            }
        }

        // The book

        private void Book(string name, long change) => _book[name] = _book.GetValueOrDefault(name) + change;
        /// <summary>
        /// Takes a price as a positive number. A negative one gives money back: Pay(type, -30)
        /// books 30 more.
        /// </summary>
        private void Pay(ResourceType type, long amount) => Book($"{ResourceCategory.Global} {type.ToConfigString()}", -amount);

        /// <summary>
        /// No costs at all, null, means nothing to pay.
        /// </summary>
        private void Pay(IEnumerable<ResourceAmount>? costs)
        {
            foreach (var cost in costs ?? []) Book($"{cost.Category} {cost.Id}", -cost.Amount);
        }

        private void Get(IEnumerable<Reward?>? rewards)
        {
            foreach (var reward in rewards ?? [])
            {
                // The order of the cases counts: score points are resources too and must be caught
                // before the general case. Kinds without a case are not booked, so if such a
                // reward changed anything that is counted, Compare would report it.
                switch (reward?.Type)
                {
                    // They are told with the loot, but lie in the event.
                    case RewardType.Resource when reward.Id == ResourceType.scorePoints.ToConfigString(): break;
                    case RewardType.Resource: Book($"{reward.ResourceCategory} {reward.Id}", reward.Amount); break;
                    case RewardType.Upgrade: Book($"upgrade {reward.Id}", reward.Amount); break;
                    case RewardType.XpBook: Book($"book {reward.Id}", reward.Amount); break;
                    case RewardType.Item: Book($"item {reward.Id}", reward.Amount); break;
                    // A hero that was won is first only a pending unlock among the resources.
                    // ImproveHero books the hero itself when it is unlocked and paid.
                    case RewardType.Hero: Book($"{ResourceCategory.PendingHeroUnlocks} {reward.Id}", 1); break;
                    // Attempts for other modes come back with time as well, but are no energy.
                    case RewardType.Stamina when reward.IsCampaignStaminaReward(): Book("energy", reward.Amount); break;
                }
            }
        }

        private void Get(LootResult? loot) => Get(loot?.Rewards.Select(reward => reward.Reward));

        /// <summary>What the game says has happened is what is booked.</summary>
        private void Did(string what) => Done[what] = Done.GetValueOrDefault(what) + 1;

        /// <summary>
        /// An empty list gives the default and draws nothing from the dice, so callers check for
        /// null before they go on.
        /// </summary>
        private T? Pick<T>(IReadOnlyList<T> from) => from.Count == 0 ? default : from[_dice.Next(from.Count)];

        /// <summary>For what can be had once: whoever taps again gets nothing.</summary>
        private void Claim(string what, Func<IEnumerable<Reward?>?> claim)
        {
            // Null means that there was nothing to have, and nothing is booked. Otherwise the same
            // call is made once more, and must give null or an empty list and leave the count as
            // it was. The function handed in is thus run twice and must allow for that.
            if (claim() is not { } rewards) return;
            Get(rewards);
            Did(what);
            Compare("in");
            if (claim() is { } again) Assert.Empty(again);
            Compare("at the second tap in");
        }

        /// <summary>
        /// Keeps null as null, which Claim reads as nothing to have, unlike an empty list, which
        /// counts as done.
        /// </summary>
        private static IEnumerable<Reward?>? Of(LootResult? loot) => loot?.Rewards.Select(reward => reward.Reward);

        // Around the game

        private void Write()
        {
            // The update lets the game save. The book is then copied, not shared, because deeds go
            // on changing it while the copy must stay as the file is.
            _player.Update();
            Assert.False(_player.IsSavingFailing);
            _written = new(_book, StringComparer.Ordinal);
        }

        /// <summary>What was written lasts, whole.</summary>
        private void Kill()
        {
            // One time in three the game is written first, in two of nine only the services are
            // updated, and in the other four of nine it ends without either.
            if (_dice.Next(3) == 0) Write();
            else if (_dice.Next(3) == 0) _player.Services.Update();
            Start();
            Assert.Null(_player.Recovery);
            // The book goes back to the last Write, so deeds done since then must be gone from the
            // game, costs and gains alike.
            _book = new(_written, StringComparer.Ordinal);
            Did("start");
            Compare("at the start after");
            _written = new(_book, StringComparer.Ordinal);
        }

        /// <summary>
        /// Between 0 and 599 minutes.
        /// </summary>
        private void LetTimePass() => Pass(TimeSpan.FromMinutes(_dice.Next(600)));

        public void Pass(TimeSpan time)
        {
            // The clock moves first, then the answers are awaited, and only then are quests and
            // merchants refreshed, so that they are renewed for the new time. The second Settle
            // brings in what the refresh asked for.
            _clock.Now += time;
            if (_movesAllClocks) _player.Data.debug.SetTimeTravel(0, _clock.Now);
            Settle();
            _player.Update();
            P.questProgression.RefreshStaleStateIfNeeded();
            P.productsProgression.FetchMerchantProductsIfNeeded();
            Settle();
            // A late answer has brought the time of its own day.
            if (_movesAllClocks) _player.Data.debug.SetTimeTravel(0, _clock.Now);
            // Energy comes back with time, so the game's own figure is taken over without a check.
            // It is written at once, so that a later Kill starts from it.
            _book["energy"] = P.staminaProgression.GetCurrentAmount();
            Write();
        }

        private void FindMoney()
        {
            foreach (var type in (ResourceType[])[ResourceType.gold, ResourceType.gems, ResourceType.raidTicket, ResourceType.summoningToken, ResourceType.dust])
            {
                // Books the difference that is really there, not the number drawn. With 100 before
                // and 130 after, Pay gets -30 and the book gains 30.
                var before = P.resourceProgression.GetResourceAmount(type);
                P.resourceProgression.AddResourceLocally(type, _dice.Next(type == ResourceType.gold ? 3000 : 30), ignoreResourceCap: true);
                Pay(type, before - P.resourceProgression.GetResourceAmount(type));
            }
        }

        // Battles

        private void Fight()
        {
            var campaign = Pick(P.campaignProgressions.IterateOverAllCampaigns().Where(it => !it.IsLocked()).ToList())!;
            // Two times in three the farthest place reached, so that the player gets on; otherwise
            // any place up to it.
            var index = _dice.Next(3) > 0 ? campaign.GetLastLocationIndexReached() : _dice.Next(campaign.GetLastLocationIndexReached() + 1);
            if (campaign.GetCampaignBattle(index) is not { } config) return;
            var heroes = P.UnitProgression.GetUnlockedUnitIds().Take(5).ToList();
            if (campaign.StartLocation(index, 0, heroes, null) is not { } battle) return;
            // The price is paid at the start and checked before the battle ends, so a battle that
            // is never finished has cost it all the same.
            Book("energy", -config.staminaCost);
            Compare("at the start of the battle in");
            // One battle in twenty is cut off, though never in a calm game. Write comes first, so
            // Kill must find the energy spent and no loot.
            if (_fate != null && _dice.Next(20) == 0)
            {
                // The game ends with the battle.
                Write();
                Kill();
                return;
            }
            BattleEnd end = new(battle, _statistics, [], [], heroes.ToDictionary(hero => hero, _ => _dice.Next(200)));
            // Result and stars are drawn before Claim, so both taps tell of the same battle. Four
            // of five are won, with one to three stars.
            var isWon = _dice.Next(5) > 0;
            var stars = 1 + _dice.Next(3);
            Claim(isWon ? "victory" : "defeat", () => Of(isWon ? campaign.CompleteLocation(end, index, stars, false, 0, 0) : campaign.FailLocation(end, index, isSurrender: false)));
            // Opens what the victory has made reachable, so that later fights and raids have new
            // places to go to.
            P.campaignProgressions.MarkAllPendingLocationsAsReached();
            foreach (var locked in P.campaignProgressions.IterateOverAllCampaigns().Where(other => other.HasPendingUnlock()).ToList())
            {
                locked.UnlockCampaign();
                locked.MarkAllPendingLocationsAsReached();
            }
        }

        /// <param name="end">Says how the battle ended, and is asked twice.</param>
        private void End(string what, TempBattleData battle, Func<BattleEnd, LootResult?> end)
        {
            // Made once and handed in twice: the second report of the same battle must give
            // nothing.
            BattleEnd over = new(battle, _statistics, [], [new() { startHP = 3000 }], []);
            Claim(what, () => Of(end(over)));
        }

        private void WalkHeroesRoad()
        {
            var road = P.LinearHeroEventProgression;
            if (!road.IsCurrentEventActive()) return;
            road.StartCurrentLiveEventIfNecessary();
            var place = road.GetLatestUnlockedEncounterId();
            // The stars are drawn inside the function, so the second report may differ from the
            // first, and it must still give nothing.
            if (road.StartLocation(place, 0, P.UnitProgression.GetStrongestPlayerUnits(5), null) is { } battle)
                End("road", battle, end => road.CompleteLocation(end, place, new InGameLootBattleState(), 1 + _dice.Next(3), _dice.Next(2) == 0, _dice.Next(300)));
            for (var i = road.GetMilestones().Count - 1; i >= 0; i--)
                if (road.ClaimMilestone(i) is { Count: > 0 } rewards)
                {
                    Get(rewards.Select(reward => reward.Reward));
                    Did("milestone");
                    // The second claim must give an empty list; Assert.Empty does not take null.
                    Assert.Empty(road.ClaimMilestone(i));
                }
        }

        private void FightInEventCampaign()
        {
            var campaign = P.CampaignEventProgression;
            if (!campaign.IsLiveEventActive()) return;
            if (!campaign.HasSelectedCampaign()) campaign.SelectCampaignEvent(campaign.GetSelectableCampaigns()[0], null);
            // The choice of the campaign may need an answer, so the battles are looked up only
            // after Settle.
            Settle();
            if (campaign.GetBattles(CampaignEventDifficultyMode.Standard, null).Values.LastOrDefault(it => it.State.IsUnlocked) is not { } open || !campaign.GetVisibleLiveEvent(out var liveEvent, out _)) return;
            TempBattleData battle = new();
            battle.GenerateNewBattleId();
            battle.SetHeroes(P.UnitProgression.GetStrongestPlayerUnits(5), P.UnitProgression);
            // Here the energy is booked as the change seen across the start, so this deed does not
            // check the price itself. The answer arrives in the callback during Settle, and
            // without a true one the battle is not ended.
            var energy = P.staminaProgression.GetCurrentAmount();
            bool? isStarted = null;
            campaign.StartBattle(open.Config.Location, battle, it => isStarted = it);
            Settle();
            Book("energy", P.staminaProgression.GetCurrentAmount() - energy);
            if (isStarted == true)
                End("event campaign", battle, end => campaign.CompleteBattle(end, open.Config.Location, 1 + _dice.Next(3), _dice.Next(2) == 0, false, 0, liveEvent.liveEventId, _dice.Next(4), 100).LootResult);
        }

        private void HoldOut()
        {
            if (!P.SeasonalEventProgression.IsLiveEventActive() || P.SeasonalEventProgression.GetLiveEventId() is not { } season) return;
            P.SeasonalEventProgression.StartCurrentLiveEventIfNecessary();
            var survival = P.LiveEventsSurvivalModuleProgression;
            // Without a set of battles there is nothing to play. The start is answered as in the
            // event campaign, by way of the callback and Settle.
            if (survival.GetCurrentBattleSet(season) is not { } set) return;
            TempBattleData battle = new();
            battle.GenerateNewBattleId();
            battle.SetHeroes(P.UnitProgression.GetStrongestPlayerUnits(5), P.UnitProgression);
            bool? isStarted = null;
            survival.StartBattle(season, battle, it => isStarted = it);
            Settle();
            if (isStarted == true) End("survival", battle, end => survival.CompleteBattle(end, BattleOutcome.Win, false, season, set, [.. Enumerable.Range(0, _dice.Next(5))], null, null, null, null));
        }

        private void FightWaves()
        {
            var waves = P.WavesProgression;
            // Fights only if a token is there. Tokens are not energy, so no energy is booked.
            if (!waves.GetBattleTokenProgression().CanSpendDefaultAmount()) return;
            TempBattleData battle = new();
            battle.GenerateNewBattleId();
            bool? isStarted = null;
            waves.StartLocation(0, 0, 0, P.UnitProgression.GetStrongestPlayerUnits(5), battle, it => isStarted = it);
            Settle();
            // Drawn once outside the function, so that both reports carry the same three waves.
            WavesBattleState state = new() { Waves = [.. Enumerable.Range(0, 3).Select(_ => new KalnBattle.WaveState { IsDefeated = _dice.Next(2) == 0 })] };
            if (isStarted == true) End("waves", battle, end => waves.CompleteLocation(end, 0, 0, 0, BattleOutcome.Win, state));
            // A level without rewards is turned into null, so that Claim does not take it for a
            // deed.
            if (waves.HasPendingLevelUp()) Claim("waves level", () => waves.ClaimPendingLevelUp() is { Rewards.Count: > 0 } loot ? Of(loot) : null);
        }

        private void FightBeach()
        {
            var beach = P.TreasureBeachProgression;
            if (!beach.GetBattleTokenProgression().CanSpendDefaultAmount()) return;
            TempBattleData battle = new();
            battle.GenerateNewBattleId();
            bool? isStarted = null;
            beach.StartLocation(0, P.UnitProgression.GetStrongestPlayerUnits(5), battle, it => isStarted = it);
            Settle();
            // Wraps the bare list of rewards in the kind of result that End expects; no rewards
            // become an empty list.
            if (isStarted == true) End("beach", battle, end => new() { Rewards = [.. beach.CompleteLocation(end, 0, BattleOutcome.Win, new(), null, false, null).Rewards ?? []] });
        }

        // The guild

        private void GoToGuild()
        {
            var guilds = P.guildProgression;
            if (guilds.IsInGuild())
            {
                // Whoever leads others stays.
                if (_dice.Next(5) == 0 && guilds.LeaveGuild(null) == LeaveGuildResult.Ok) Did("farewell");
                return;
            }
            // A request under way must be answered before another is made.
            if (guilds.IsCreatingGuild() || guilds.IsJoiningGuild()) return;
            if (_dice.Next(2) == 0) guilds.JoinGuild("lanternmarch", null);
            else
            {
                var cost = guilds.GetCreateGuildCost();
                GuildStateUpdate details = new() { Name = "Ledger", EmblemId = "emblem_1", MinLevelCriteria = 1 };
                // The price is booked below as soon as the request is accepted. If the server then
                // refuses, the callback pays minus the cost, which books it back; on success it
                // books 0.
                if (guilds.CreateGuild(details, error => Pay(ResourceType.gold, error == null ? 0 : -cost)) != CanCreateOrEditGuild.Yes) return;
                Pay(ResourceType.gold, cost);
            }
            // Brings the answer, and with it a possible refund, before the comparison that ends
            // the step.
            Settle();
            Did("guild");
        }

        private void HuntBoss()
        {
            var boss = P.guildBossProgression;
            if (boss.GetCurrentState() != GuildBossLogicState.SeasonRunning || boss.CanStartBattle() != CanStartBattle.Yes) return;
            IStartBattleResult? started = null;
            // The result is looked at right after the call, without Settle, so only an answer
            // given at once leads to a battle.
            boss.LoadBattle(new(0), result => started = result);
            if (started is not StartBattleSuccessResult { Data: var battle }) return;
            boss.StartBattle(P.UnitProgression.GetUnlockedUnitIds().Take(5).ToList(), 0, battle, new(0), null);
            var damage = _dice.Next(30_000);
            // Never below 0, and the outcome follows from it: 20,000 left and 25,000 damage make 0
            // and a win, while 5,000 damage leave 15,000 and a defeat. The damage is drawn once,
            // so both reports agree.
            var left = Math.Max(0, boss.GetCurrentBossEncounter()!.RemainingHP - damage);
            End("boss", battle, end => boss.CompleteLocation(end, damage, left, left > 0 ? BattleOutcome.Fail : BattleOutcome.Win, 6, 0, true));
        }

        private void ShareInGuild()
        {
            // The ids are gathered into a list first, because claiming changes the state by which
            // the quests are chosen.
            foreach (var quest in P.guildQuestProgression.GetQuestModels().Where(quest => quest.Status() == QuestStatus.FinishedButNotClaimed).Select(quest => quest.Id).ToList())
                Claim("guild quest", () => Of(P.guildQuestProgression.ClaimQuest(quest)));
            while (P.guildProgression.ClaimGuildLevelUp() is { } levelUp)
            {
                Get(levelUp.rewards.Select(reward => reward.Reward));
                Did("guild level");
            }
            var boss = P.guildBossProgression;
            // The state says which of the two rewards is due, and any other state ends the loop.
            // Each claim must therefore move the state on. The count is compared after each one,
            // so that a wrong reward is found next to its cause.
            while ((boss.GetCurrentState() == GuildBossLogicState.BossRewardPending ? boss.ClaimBossReward() : boss.GetCurrentState() == GuildBossLogicState.SeasonRewardPending
                ? boss.ClaimSeasonReward() : null) is { } loot)
            {
                Get(loot);
                Did("boss reward");
                Compare("in");
            }
        }

        private void Raid()
        {
            // Lists each pair of an open campaign and a place in it that can be raided, so places
            // are drawn evenly and not campaigns.
            var open = P.campaignProgressions.IterateOverAllCampaigns().Where(it => !it.IsLocked())
                .SelectMany(it => Enumerable.Range(0, it.GetLastLocationIndexReached() + 1).Where(it.IsRaidEnabledForLocation).Select(index => (Campaign: it, Index: index))).ToList();
            // With no such pair, Pick gives a default pair whose campaign is null, and the pattern
            // does not match.
            if (Pick(open) is not ({ } campaign, var index)) return;
            for (var i = 0; i < 2; i++)
            {
                // The second raid may be as good as the first. A refusal, or a raid without loot,
                // ends the deed before anything is booked, so it must have cost nothing.
                if (campaign.RaidLocation(index) is not { Rewards.Count: > 0 } loot) return;
                Pay(ResourceType.raidTicket, 1);
                Book("energy", -campaign.GetCampaignBattle(index)!.staminaCost);
                Get(loot);
                Did("raid");
                Compare("in");
            }
        }

        private void OpenStarChest()
        {
            foreach (var campaign in P.campaignProgressions.IterateOverAllCampaigns().Where(it => !it.IsLocked()))
                for (var part = 0; part < campaign.Parts; part++)
                {
                    // The state is read before the claim, so that the number of chests taken can
                    // be checked to rise by exactly one.
                    var state = campaign.GetCampaignStarChestStateForPart(part);
                    if (!state.IsPendingClaim) continue;
                    Get(campaign.ClaimStarChestForPart(part));
                    Did("star chest");
                    Assert.Equal(state.AmountClaimed + 1, campaign.GetCampaignStarChestStateForPart(part).AmountClaimed);
                }
        }

        // What waits for the player

        private void TakePowerLevel()
        {
            // Several levels can wait at once, and each is claimed on its own.
            while (P.playerProgression.HasUnclaimedPowerLevelUp())
            {
                Get(P.playerProgression.ClaimPowerLevelUp().Select(reward => reward.Reward));
                Did("power level");
                // Time that has passed counts for the higher limit, too.
                _book["energy"] = Math.Max(_book["energy"], P.staminaProgression.GetCurrentAmount());
            }
        }

        private void TakeLoginBonus()
        {
            if (P.questProgression.CanDailyLoginBonusBeClaimedToday()) Claim("login bonus", () => Of(P.questProgression.ClaimDailyLoginBonus(out _)));
        }

        /// <summary>
        /// Half the time, one quest drawn at random gets its tasks filled up if it is still
        /// unclaimed, as few would be finished in so short a game. Each quest that can be claimed
        /// is then claimed twice.
        /// </summary>
        private void ClaimQuest()
        {
            // Whoever has played for long has some done.
            if (Pick(_player.Data.quests.quests ?? []) is { claimedAt: null } done && _dice.Next(2) == 0) foreach (var task in done.tasks) task.amount = task.target;
            foreach (var quest in P.questProgression.GetRegularQuestModels().Where(quest => quest.IsClaimable()).Select(quest => quest.Id).ToList())
            {
                Claim("quest", () => Of(P.questProgression.ClaimQuest(quest)));
                // Half the time an answer may arrive between two claims, so both orders are tried.
                if (_dice.Next(2) == 0) _player.Services.Update();
            }
        }

        private void TakeQuestLevel()
        {
            while (P.questProgression.HasPendingQuestLevelUp())
            {
                Get(P.questProgression.ClaimPendingQuestLevelUp());
                Did("quest level");
            }
        }

        private void ClaimAchievement()
        {
            // ClaimReward gives null for an achievement that has nothing to give, so all of them
            // can simply be asked.
            foreach (var achievement in P.AchievementProgression.GetAllAchievements().ToList())
                if (P.AchievementProgression.ClaimReward(achievement.Id, isCheat: false) is { } reward)
                {
                    Get([reward]);
                    Did("achievement");
                }
        }

        private void ReadLetter()
        {
            foreach (var letter in P.InboxProgression.GetInboxItems().OfType<IRewardedInboxItem>().Select(item => item.id).ToList())
                Claim("letter", () => P.InboxProgression.ClaimInboxItem(letter)?.Select(reward => reward.Reward));
        }

        private void ChooseDraft()
        {
            if (P.LootProgression.GetNextPendingDraft() is not { } draft) return;
            // Drawn before Claim, so that the second tap chooses the same reward and cannot pass
            // as another choice.
            var choice = _dice.Next(draft.Rewards.Count);
            Claim("draft", () => P.productsProgression.ClaimDraftRewards(draft, choice).ResultAfterHeroUnlockConversion is { Count: > 0 } rewards ? rewards : null);
        }

        private void TakeSummoningReward() => ClaimTiers("summoning reward", TieredProgressRewardInstances.SummoningProgressComponentUuid);

        private void ClaimEventReward()
        {
            foreach (var module in P.LiveEventsProgression.GetAllCurrentlyVisibleModulesOfType<TieredProgressRewardsEventModuleData>().ToList()) ClaimTiers("event reward", module.uuid);
        }

        private void ClaimTiers(string what, LiveEventComponentUuid track)
        {
            // The places are listed before the first claim changes them. Booking is done in the
            // callback and only for the offline kind of result, so anything given along with
            // another result would show up as a difference.
            foreach (var index in P.TieredProgressRewardsProgression.GetClaimableRewards(track).ToList())
                P.TieredProgressRewardsProgression.Claim(track, index, result =>
                {
                    if (result is not OfflineTieredProgressRewardResult offline) return;
                    Get(offline.Rewards.Select(reward => reward.Reward));
                    Did(what);
                });
        }

        // Buying

        private void Summon()
        {
            var portal = Pick(P.productsProgression.GetAllNonEventSummoningPortalIds())!;
            for (var i = 0; i < 2; i++)
            {
                if (P.productsProgression.CanAffordSummoningPortal(portal) != SummoningPortalAffordability.Affordable) return;
                // The price is read before the summoning, because the callback that books it runs
                // after the game has acted. If no callback comes, nothing is booked, and nothing
                // may have changed.
                var cost = P.productsProgression.GetActiveSummoningPortalCosts(portal);
                P.productsProgression.SummonFromPortalIfAffordable(portal, null, false, result =>
                {
                    Pay(cost);
                    Get(((LocalSummoningPortalResult)result).Rewards.ResultAfterHeroUnlockConversion);
                    Did("summons");
                });
                Compare("in");
            }
        }

        private void BuyProduct()
        {
            if (Pick(P.productsProgression.GetPurchasableProducts().GetProducts().Where(it => it is RegularShopProduct or ChestShopProduct).Cast<IngameCurrencyShopProduct>().ToList()) is not { } product) return;
            // Bought twice in a row, and each purchase that the game confirms is paid and booked,
            // so a second one is allowed here.
            for (var i = 0; i < 2; i++)
            {
                P.productsProgression.PurchaseProduct(new(product.TryGetProductId()), _concern, result =>
                {
                    if (result is not OfflinePurchaseResult bought) return;
                    Pay(product.costType, product.costAmount);
                    Get(bought.Rewards);
                    Did("product");
                });
                Compare("in");
            }
        }

        private void BuyFromMerchant()
        {
            if (Pick(P.productsProgression.GetPurchasableProducts().GetProducts().OfType<MerchantShopProduct>().ToList()) is not { } product) return;
            // Tries once more than there are goods. With 2 left it runs for 2, 1 and 0, and the
            // last try must be refused with null; if it gives rewards, the assertion below fails.
            for (var left = product.purchasesLeft; left >= 0; left--)
            {
                if (P.productsProgression.PurchaseMerchantProduct(product.productId, product.merchantId!, out _) is not { } rewards) return;
                Assert.True(left > 0);
                Pay(product.costType, product.costAmount);
                Get(rewards);
                Did("merchant");
                Compare("in");
            }
        }

        private void BuyOffer()
        {
            if (Pick(P.productsProgression.GetPurchasableProducts().GetProducts().OfType<OfferProduct>().ToList()) is not { } offer) return;
            // The same extra try as with the merchant: at 0 left, the offer must be refused.
            for (var left = offer.purchasesLeft; left >= 0; left--)
            {
                if (P.productsProgression.PurchaseOfferProduct(offer.offerProductId, adPurchase: false) is not { } rewards) return;
                Assert.True(left > 0);
                // An offer without a cost is free, and only its rewards are booked.
                if (offer.cost is { } cost) Pay(cost.resourceType, cost.amount);
                Get(rewards);
                Did("offer");
                Compare("in");
            }
        }

        private void BuyEnergy()
        {
            if (P.StaminaShopProgression.GetCurrentProduct() is not { } product) return;
            P.StaminaShopProgression.PurchaseCurrentProduct(_concern, isAdRefresh: false, reward =>
            {
                // Null means that nothing was bought, so neither the price nor the energy is
                // booked.
                if (reward == null) return;
                Pay(product.costType, product.costAmount);
                Get([reward]);
                Did("energy");
            });
        }

        // Heroes

        private void ImproveHero()
        {
            var units = P.UnitProgression;
            foreach (var hero in _content.Config.units.lineup.Keys.Where(id => !units.HasUnitUnlocked(id) && units.IsPendingUnlock(id)).ToList())
            {
                // Counted before the unlock, to find out afterwards which of the possible prices
                // was taken. With ways of 50 of one thing or 10 of another, the way sought is the
                // one whose every cost has gone down by exactly its amount. Compare then shows
                // whether anything else was taken besides.
                var before = Count();
                var ways = units.GetUnitUnlockCosts(hero)!;
                units.AscentOrEvolveOrUnlockUnit(hero);
                // One of the ways was paid, and only that.
                var paid = ways.Find(way => way.TrueForAll(cost => before.GetValueOrDefault($"{cost.Category} {cost.Id}") - Count().GetValueOrDefault($"{cost.Category} {cost.Id}") == cost.Amount));
                Assert.NotNull(paid);
                Pay(paid);
                Book($"hero {hero}", 1);
                Did("new hero");
                Compare("in");
            }
            if (Pick(units.GetUnlockedUnitIds().ToList()) is not { } chosen) return;
            // The second turn asks anew whether a star is due, so two stars in a row are paid
            // twice, and a single one only once.
            for (var i = 0; i < 2; i++)
                if (units.IsPendingEvolveOrAscent(chosen))
                {
                    // The costs are read before the change, after which the game would name those
                    // of the next step.
                    Pay(units.GetUnitProgressionChangeCostsOrNull(chosen));
                    units.AscentOrEvolveOrUnlockUnit(chosen);
                    Did("star");
                    Compare("in");
                }
            foreach (var upgrade in units.GetUpgradesForUnit(chosen).Where(it => !it.Applied && it.UpgradeId != null && P.UpgradeProgression.HasUpgrade(it.UpgradeId)).ToList())
            {
                if (units.CanUpgradeBeApplied(chosen, upgrade.Index) != OperationRequirements.Ready) continue;
                // Booked once though applied twice below: the second call finds the place filled
                // and must take neither the upgrade nor the gold.
                Book($"upgrade {upgrade.UpgradeId}", -1);
                Pay(ResourceType.gold, P.UpgradeProgression.GetGoldNeeded(upgrade.UpgradeId!));
                for (var i = 0; i < 2; i++) units.ApplyUpgrade(chosen, upgrade.Index);
                Did("upgrade");
                Compare("in");
            }
            // Nothing is booked for this, so the comparison at the end of the step fails if it
            // takes or gives anything that is counted.
            for (var i = 0; i < 2; i++) units.PromoteUnit(chosen);
        }

        private void TrainHero()
        {
            if (Pick(P.UnitProgression.GetUnlockedUnitIds().ToList()) is not { } hero) return;
            foreach (var isPrimary in (bool[])[true, false])
            {
                if (P.UnitProgression.CanAbilityBeUpgraded(hero, isPrimary) != OperationRequirements.Ready) continue;
                // Read before the ability rises, since the next level has its own price. An
                // upgrade listed twice is booked twice.
                var (costs, upgrades) = P.UnitProgression.AbilityUpgradeCosts(hero, isPrimary);
                Pay(costs);
                foreach (var upgrade in upgrades) Book($"upgrade {upgrade}", -1);
                P.UnitProgression.UpgradeAbility(hero, isPrimary);
                Did("ability");
                Compare("in");
            }
        }

        private void ReadBook()
        {
            if (Pick(P.UnitProgression.GetUnlockedUnitIds().ToList()) is not { } hero) return;
            foreach (var book in P.consumablesProgression.GetAllXpBooks())
                for (var i = 0; i < 3; i++)
                {
                    var xp = P.UnitProgression.GetXpForUnit(hero);
                    // If the book can be read, it is paid for and the experience must change. If
                    // not, it is tried all the same, and the comparison shows that a refusal takes
                    // nothing.
                    if (P.UnitProgression.CanXpBookBeConsumed(hero, book.Id) == OperationRequirements.Ready)
                    {
                        Book($"book {book.Id}", -1);
                        Pay(ResourceType.gold, book.GetCost());
                        Did("book");
                        P.UnitProgression.ConsumeXpBook(hero, book.Id);
                        Assert.NotEqual(xp, P.UnitProgression.GetXpForUnit(hero));
                    }
                    else P.UnitProgression.ConsumeXpBook(hero, book.Id);
                    Compare("in");
                }
        }

        private void CraftUpgrade()
        {
            var upgrades = P.UpgradeProgression;
            if (Pick(_content.Config.upgrades.Keys.Where(id => upgrades.IsCraftable(id) && upgrades.HasAllCraftableIngredients(id)).ToList()) is not { } chosen) return;
            for (var i = 0; i < 2; i++)
            {
                // The direct parts must themselves be in stock, because the booking below takes
                // exactly these and does not follow parts that would have to be made first.
                if (upgrades.CanUpgradeBeCrafted(chosen) == OperationRequirements.Ready && upgrades.GetCraftableIngredients(chosen)!.TrueForAll(part => upgrades.GetAmount(part.Id) >= part.Amount))
                {
                    foreach (var part in upgrades.GetCraftableIngredients(chosen)!) Book($"upgrade {part.Id}", -part.Amount);
                    Book($"upgrade {chosen}", 1);
                    Pay(ResourceType.gold, upgrades.GetGoldNeeded(chosen));
                    upgrades.CraftUpgrade(chosen);
                    Did("made upgrade");
                }
                Compare("in");
            }
        }

        private void CraftResource()
        {
            // Looks for what the heroes need for their next step, leaving out global resources,
            // and asks for one piece of each. Amounts are set to 1 so that Distinct can drop what
            // several heroes need.
            var wanted = P.UnitProgression.GetUnlockedUnitIds().SelectMany(hero => P.UnitProgression.GetUnitProgressionChangeCostsOrNull(hero) ?? []).Where(cost => cost.Category != ResourceCategory.Global)
                .Select(cost => new ResourceAmount(cost.Category, cost.Id, 1)).Distinct().Where(cost => P.resourceProgression.CanCraft(cost) is SuccessCraftResourceResult).ToList();
            if (wanted.Count == 0) return;
            var chosen = Pick(wanted);
            for (var i = 0; i < 2; i++)
            {
                if (P.resourceProgression.CanCraft(chosen) is not SuccessCraftResourceResult) return;
                // Ingredients, price and result are all read and booked before Craft, which may
                // change what can be asked afterwards.
                Pay([.. P.resourceProgression.GetCraftIngredients(chosen).Select(part => part.ResourceAmount)]);
                Pay([P.resourceProgression.GetCraftCost(chosen).ResourceAmount]);
                var result = P.resourceProgression.GetCraftResult(chosen);
                Book($"{result.Category} {result.Id}", result.Amount);
                P.resourceProgression.Craft(chosen, false);
                Did("made resource");
                Compare("in");
            }
        }

        // Items

        private void ImproveItem()
        {
            if (Pick(P.itemProgression.GetAllInventoryItems()) is not { } item) return;
            for (var i = 0; i < 3 && item != null; i++)
            {
                if (P.itemProgression.CanUpgrade(item.ItemId!) != OperationRequirements.Ready) return;
                Pay(P.itemProgression.CostsForUpgrading(item.ItemId!));
                // Goes on with the item that the upgrade returns, so that up to three steps in a
                // row are checked and priced on its latest state.
                item = P.itemProgression.UpgradeItem(item.ItemId!);
                Did("better item");
                Compare("in");
            }
        }

        private void WearItem()
        {
            foreach (var hero in P.UnitProgression.GetUnlockedUnitIds().ToList())
                foreach (var slot in Enum.GetValues<ItemSlot>())
                {
                    // One time in three the place is emptied first, so that both putting on and
                    // exchanging are tried. Nothing is booked, since an item only moves between
                    // hero and inventory.
                    if (_dice.Next(3) == 0) P.UnitProgression.UnequipItem(hero, slot);
                    var item = P.UnitProgression.GetEquippableItemsOfUnitForSlot(hero, slot).Keys.FirstOrDefault(it => it.ItemId is ItemInventoryId);
                    if (item == null) continue;
                    P.UnitProgression.EquipItem(hero, slot, (ItemInventoryId)item.ItemId!);
                    Did("worn item");
                    Compare("in");
                }
        }

        private void MeltItem()
        {
            if (Pick(P.itemProgression.GetAllInventoryItems()) is not { ItemId: ItemInventoryId id, Amount: > 0 } item) return;
            // At least one and at most all of them: with 3 there, 1 to 3 are melted.
            Dictionary<ItemInventoryId, int> chosen = new() { [id] = 1 + _dice.Next(item.Amount) };
            // Noted before the melting, because the item may show its new amount afterwards.
            var (amount, gold, dust) = (item.Amount, P.resourceProgression.GetResourceAmount(ResourceType.gold), P.resourceProgression.GetResourceAmount(ResourceType.dust));
            P.itemProgression.DestroyItemsForDust(chosen, BurnItemUiSource.Inventory);
            Book($"item {item.ConfigId.GetStringValue()}", -Math.Min(amount, chosen[id]));
            // It gives something, and takes nothing.
            Assert.True(P.resourceProgression.GetResourceAmount(ResourceType.dust) > dust && P.resourceProgression.GetResourceAmount(ResourceType.gold) >= gold);
            // What comes out is booked as the difference seen, so the exact yield is not checked,
            // only that dust grows and gold does not shrink.
            Pay(ResourceType.gold, gold - P.resourceProgression.GetResourceAmount(ResourceType.gold));
            Pay(ResourceType.dust, dust - P.resourceProgression.GetResourceAmount(ResourceType.dust));
            Did("melted item");
        }

        /// <summary>The choice comes from the server, and the game may have ended before.</summary>
        private void Forge()
        {
            // Takes first what an earlier visit has left in the letters. The first of the offered
            // items is claimed twice but booked once.
            foreach (var waiting in P.InboxProgression.GetInboxItems().OfType<DelayedItemAscensionDraftInboxItem>().ToList())
            {
                Book($"item {waiting.itemConfigIdA.GetStringValue()}", 1);
                for (var i = 0; i < 2; i++) P.itemProgression.ClaimAscendItem(waiting.id, waiting.itemConfigIdA, waiting.unitId ?? "");
                Did("forged item");
                Compare("in");
            }
            if (P.itemProgression.GetAllInventoryItems().Find(item => item.CanAscend() == ItemAscensionStatus.OK) is not { } finished) return;
            // The costs and the old item are booked at once, while the new item is booked only
            // when its letter is claimed, perhaps many steps and a restart later.
            Pay(P.itemProgression.GetItemAscensionCost(finished));
            Book($"item {finished.ConfigId.GetStringValue()}", -1);
            Assert.Equal(ItemAscensionStatus.OK, P.itemProgression.AscendItem(finished.ItemId!, _ => { }));
            Did("item in the forge");
        }
    }
}

/// <summary>For weeks, in which events come and go.</summary>
public sealed class LongAccountBookTests
{
    [Theory, Trait("Category", "Slow"), Trait("Seconds", "25"), InlineData(100), InlineData(101), InlineData(102), InlineData(103)]
    public void WeeksAreBookedToo(int seed)
    {
        try
        {
            AccountBookTests.Keep(seed, 3000, movesAllClocks: true);
        }
        finally
        {
            // Put back even when the run fails, or the tests that follow in the same process would
            // live in the moved time.
            TimeManager.SetTimeTravel(0, null);
        }
    }
}
