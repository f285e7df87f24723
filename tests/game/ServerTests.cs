/*
 * Plays a local game against its server and checks that broken lines, damaged files, sudden ends
 * and wrong clocks leave the player with the same. Game holds the clock, the random source and the
 * log of what was done, while Start replaces the player with one read from the folder, so anything
 * taken from the old player is stale afterwards. Settle turns the services until they are
 * connected and quiet; most checks need it, or Live, before they look. Play makes a long run of
 * chosen actions and returns it as text, so that two runs can be compared.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Whatever happens on the way to a server, or to what the own machine keeps in its place, the player has the same at the end.</summary>
public sealed partial class ServerTests : IDisposable
{
    /// <summary>
    /// The hour at which the clock of each Game begins. It is fixed, so days and hours in the log
    /// are the same in every run.
    /// </summary>
    private static readonly DateTime _start = new(2030, 1, 1, 12, 0, 0, DateTimeKind.Utc);
    /// <summary>Enough of everything for any quest.</summary>
    private static readonly IBattleStatisticQuery _statistics = Answers.Create<IBattleStatisticQuery>((question, _) => question.StartsWith("GetAmount", StringComparison.Ordinal) || question.StartsWith("GetTotal", StringComparison.Ordinal) ? 30 : null);
    private static readonly GameContent _content = LoadContent();

    /// <summary>
    /// The test framework makes a new instance for each case, so each has its own folder and
    /// Dispose removes it with all that the games wrote.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-server").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>
    /// Runs once, and all tests share the result. A test that changed the content would change it
    /// for the others too.
    /// </summary>
    private static GameContent LoadContent()
    {
        var content = GameContent.Load(Folders.Content);
        // Ten gold for each rarity, far below what GiveAwayItem hands out, so an ascension never
        // fails for want of it.
        content.Config.globalValues.itemAscensionCosts = Enum.GetValues<ItemRarity>().ToDictionary(rarity => rarity, _ => new Dictionary<string, int> { ["gold"] = 10 });
        content.Server.letters = [.. new[] { "first", "second" }.Select(id => new LetterDto { id = id, rewards = [new($"gold:{Present}")] })];
        // The chest carries the online feature whose condition is set to Always below; together
        // they make it one that the server must open.
        content.Config.loot.chests["serverChest"] = [new() { rewards = [$"gold:{Present}"], onlineFeature = OnlineFeature.HreChest }];
        content.Config.loot.chests["chestRankFirst"] = [new() { rewards = [$"gold:{Present}"] }];
        // The price equals the gems that the claim of this chest sets, so it can be paid once.
        content.Config.shop.products[new(ServerChest)] = new() { productType = ProductType.chest, chestId = new("serverChest"), rewards = [], cost = new() { type = ResourceType.gems, amount = 50 } };
        content.Config.onlineFeatures = new() { features = new() { [OnlineFeature.HreChest] = new() { onlineOnlyConditions = new() { [OnlineOnlyCondition.Always] = "" } } } };
        content.Config.summoningPortal[Portal].dropTable = $"gold:{Present}";
        return content;
    }

    [Fact, Trait("Category", "Slow")]
    public void ABadLineChangesNothingThatThePlayerHas()
    {
        // Only the second run gets a source of faults, with a fixed seed so that a failure can be
        // repeated.
        var (good, bad) = (Play("good", null), Play("bad", new(7)));
        Assert.Equal(good, bad);
        // A line of the log such as "1-1 12 login bonus" is cut into three parts at most, so the
        // last one keeps its own space: "login bonus". Lines of the saved progress get into the
        // set too and do no harm.
        var done = good.Split('\n').Select(line => line.Split(' ', 3)[^1]).ToHashSet();
        // Two runs in which nothing happened would also be equal, so each of these deeds must have
        // succeeded at least once.
        Assert.Empty(new[] { "battle", "login bonus", "quest", "other quest", "product", "ascension", "better item", "achievement", "power level" }.Except(done));
    }

    /// <summary>What was bought stays bought, and what was promised comes, whatever is left of the files beside the player's progress.</summary>
    [Theory, InlineData("localbackend.json"), InlineData("gameevents_local.json"), InlineData("userdata_local.json"), InlineData("localbackend.json", "localbackend.json.bak")]
    public void DamagedFilesOfTheConnectionCostNothing(params string[] files)
    {
        Game game = new(_folder, null);
        // Paid in gold, which is handed out next, so that the loop ends with the stock and not
        // with the money.
        var product = game.Products.First(it => it.costType == ResourceType.gold);
        game.Player.Progression.resourceProgression.AddResourceLocally(ResourceType.gold, 100_000);
        game.Player.Progression.resourceProgression.AddResourceLocally(ResourceType.gems, 100_000);
        // The product is looked up anew each time, because the number left changes with each
        // purchase. The loop also ends if the product is no longer offered.
        while (game.Products.Find(it => it.productId == product.productId) is { purchasesLeft: > 0 })
            Assert.NotNull(game.Player.Progression.productsProgression.PurchaseMerchantProduct(product.productId, product.merchantId!, out _));
        // Leaves an ascension whose choice is still to be made. It must be found in the inbox,
        // once, after each damage below.
        game.GiveAwayItem(0);
        game.Live();
        // The number of the last message is told with the next start.
        game.Start();
        game.Live();
        var before = game.Describe();
        // The damages are made from a small sample and not from the real file: cut in half, empty,
        // the wrong kind of JSON, an unknown version, empty entries, and no JSON at all.
        foreach (var damage in new Func<string,
            string>[] { text => text[..(text.Length / 2)], _ => "", _ => "[1]", _ => "{\"version\": 99, \"seen\": 3}", _ => "{\"version\": 1, \"seen\": [null], \"channels\": {\"user\": [null]}}",
                text => text.Replace(':', ';') })
        {
            // All named files are damaged before the start, so in the last case the backup cannot
            // help either.
            foreach (var file in files) File.WriteAllText(Path.Combine(_folder, file), damage("{\"version\": 1, \"merchants\": {}, \"seed\": \"x\"}"));
            game.Start();
            Assert.DoesNotContain(game.Products, it => it.productId == product.productId && it.purchasesLeft > 0);
            Assert.Single(game.Player.Progression.InboxProgression.GetInboxItems().OfType<DelayedItemAscensionDraftInboxItem>());
            game.Player.Update();
            // Compared with the state before the first damage, so small losses cannot add up from
            // round to round.
            Assert.Equal(before, game.Describe());
        }
    }

    /// <summary>Both answers come together, and the second must not undo the first.</summary>
    [Fact]
    public void QuestsAreClaimedAndReplacedAtOnce()
    {
        Game game = new(_folder, null);
        var quests = game.Player.Progression.questProgression;
        // The ids as they were, by place: the first quest is claimed, the second replaced and the
        // third left alone.
        var before = quests.GetRegularQuestModels().ConvertAll(quest => quest.Id);
        foreach (var task in game.Player.Data.quests.quests!.Where(quest => quest.id != before[2]).SelectMany(quest => quest.tasks)) task.amount = task.target;
        // Takes back the progress just given, so the second quest is one to replace and not one to
        // claim.
        game.Player.Data.quests.quests!.Find(quest => quest.id == before[1])!.tasks[0].amount = 0;
        Assert.NotNull(quests.ClaimQuest(before[0]));
        // No update runs between the claim and this, so both are under way when Settle begins.
        quests.ReplaceQuest(before[1]);
        game.Settle();
        // The claimed quest keeps its place until midnight. The replaced one has a successor in
        // the same place that names it as predecessor.
        Assert.Equal([true, false, false, false], Held().ConvertAll(quest => quest.claimedAt != null));
        Assert.Equal((before[0], before[1], before[2]), (Held()[0].id, Held()[1].predecessorId, Held()[2].id));

        // Midnight brings another for the one that was claimed; weeks later there is still one for each, and nobody asks on and on.
        foreach (var (days, claims) in new[] { (1, false), (20, true) })
        {
            // On the first day only the claimed quest makes room. In the second round all four are
            // claimed, and twenty days pass before anybody asks.
            if (claims)
            {
                foreach (var task in Held().SelectMany(quest => quest.tasks)) task.amount = task.target;
                foreach (var quest in quests.GetRegularQuestModels()) Assert.NotNull(quests.ClaimQuest(quest.Id));
            }
            game.Clock.Now += TimeSpan.FromDays(days);
            game.Player.Update();
            quests.RefreshStaleStateIfNeeded();
            game.Settle();
            Assert.Equal((4, 0), (Held().Count, Held().Count(quest => quest.claimedAt != null)));
            // After some idle frames no event may wait, or the game would be asking for quests
            // over and over.
            for (var i = 0; i < 20; i++) game.Player.Update();
            Assert.Equal(0, game.Player.Services.GetGameEventQueueSize());
        }

        // Reads the list from the player at each call, as an answer may put another list in its
        // place.
        List<QuestData> Held() => game.Player.Data.quests.quests!;
    }

    /// <summary>Whoever has played ahead of the time and comes back gets a gift and another quest on the next day, as everybody.</summary>
    [Fact]
    public void AClockThatWasSetBackStopsNothing()
    {
        Game game = new(_folder, null);
        for (var battle = 1; battle <= 8; battle++) game.Player.EndBattle(battle, 3, false, [], _statistics);
        MadeUpPlayer.GoOn(game.Player);
        // Counted from the start, the claims are made on day 20, the clock then goes back to day
        // 2, and the next day is day 3.
        game.Clock.Now += TimeSpan.FromDays(20);
        game.Restart();
        var quests = game.Player.Progression.questProgression;
        Claim();
        var claimed = game.Quests[0].id;
        game.Clock.Now -= TimeSpan.FromDays(18);
        game.Restart();
        // Restart made a new player, so the old object would still show the state before it.
        quests = game.Player.Progression.questProgression;
        // On day 2 the claim of day 20 still holds: the quest is not open again and there is no
        // second bonus.
        Assert.Equal((QuestStatus.Claimed, false), (quests.GetQuestStatus(claimed), quests.CanDailyLoginBonusBeClaimedToday()));
        game.Clock.Now += TimeSpan.FromDays(1);
        game.Restart();
        quests = game.Player.Progression.questProgression;
        // On day 3, long before day 20 comes again, the bonus is there. Index 1 is the second of
        // the row, so the first still counts.
        Assert.Equal((true, 1), (quests.CanDailyLoginBonusBeClaimedToday(), quests.GetIndexOfClaimableDailyLoginBonus()));
        Assert.DoesNotContain(game.Quests, quest => quest.id == claimed);

        void Claim()
        {
            foreach (var task in game.Quests[0].tasks) task.amount = task.target;
            Assert.NotNull(quests.ClaimQuest(game.Quests[0].id));
            Assert.NotNull(quests.ClaimDailyLoginBonus(out _));
        }
    }

    /// <summary>A guild goes on from today. Under a clock from before the player's first day, which is wrong itself, it waits.</summary>
    [Fact]
    public void AGuildDoesNotSleepUntilTheClockIsBackWhereItWas()
    {
        Game game = new(_folder, null);
        MadeUpPlayer.WinBattles(game.Player, 45);
        MadeUpPlayer.JoinGuild(game.Player);
        // The days go from 200 to 800 before the start and then to day 1. The season must stand
        // still at the second stop and move on at the third, though day 1 is far before day 200.
        Travel(200);
        var season = GetSeason();
        Travel(-1000);
        Assert.Equal(season, GetSeason());
        Travel(801);
        Assert.NotEqual(season, GetSeason());
        // No place for a quest may wait longer than a week from the present clock; a time left
        // over from day 200 would fail here.
        Assert.All(Read()["guild"]!["questsFrom"]!.Children().Select(slot => (long)slot.First!), next => Assert.InRange(next, 0, game.Clock.Now.AddDays(7).ToMillisSince1970Long()));

        void Travel(int days)
        {
            game.Clock.Now += TimeSpan.FromDays(days);
            game.Restart();
            // Gives the server its turns, so that the file read afterwards shows the new day.
            game.Live();
        }

        int GetSeason() => (int)Read()["boss"]!["season"]!;
        // Reads the file anew each time, as the checks are about what was written and not about
        // what is in memory.
        Newtonsoft.Json.Linq.JObject Read() => Newtonsoft.Json.Linq.JObject.Parse(File.ReadAllText(Path.Combine(_folder, "localbackend.json")));
    }

    /// <summary>What others did under a clock that was some hours ahead is not still "just now" hours later.</summary>
    [Fact]
    public void NobodyInAGuildActsInTimeToCome()
    {
        Game game = new(_folder, null);
        MadeUpPlayer.WinBattles(game.Player, 45);
        MadeUpPlayer.JoinGuild(game.Player);
        // The morning on which a war begins.
        Travel(game.Clock.Now.Date.AddDays(4 - (int)game.Clock.Now.DayOfWeek).AddHours(1) - game.Clock.Now);
        // A Thursday at one in the morning, as Thursday is 4 in DayOfWeek: from a Tuesday (2) the
        // step was two days on, from a Saturday (6) two days back.
        var began = game.Clock.Now;
        Travel(TimeSpan.FromHours(4));
        // The boss may just have fallen, and nobody have struck the next one yet.
        for (var hour = 0; hour < 24 && GetTimes()[0].Count == 0; hour++) Travel(TimeSpan.FromHours(1));
        var blows = GetTimes()[0];
        // Goes back to the hour at which the war began, so all that was done since lies in the
        // future.
        Travel(began - game.Clock.Now);
        var (seen, told) = (game.Clock.Now.ToMillisSince1970Long(), GetTimes());
        // Nor have all struck at once.
        Assert.Equal(blows.Select(at => at - blows.Max()), told[0].Select(at => at - seen));
        // The latest deed in each list is exactly now. Max throws on an empty list, so this also
        // demands that there are blows and entries in the log.
        Assert.All(told, times => Assert.Equal(seen, times.Max()));
        Travel(TimeSpan.FromMinutes(1));
        // The times were moved once and then stay. If they were only capped at the present, they
        // would follow the clock by a minute.
        Assert.Equal(told, GetTimes());

        void Travel(TimeSpan time)
        {
            game.Clock.Now += time;
            game.Restart();
            game.Live();
        }

        // Three lists in a fixed order: the blows against the boss, the log of the war as saved,
        // and the same kind of log as the client sees it.
        List<List<long>> GetTimes()
        {
            var state = Newtonsoft.Json.Linq.JObject.Parse(File.ReadAllText(Path.Combine(_folder, "localbackend.json")));
            return [[.. state.SelectTokens("boss.encounters[*].battleContributions[*].completedOn").Select(it => (long)it)], [.. state.SelectTokens("war.log[*].createdOn").Select(it => (long)it)],
                [.. (game.Player.Progression.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State?.GetLatestActivityLogs() ?? []).Select(it => it.createdOn)]];
        }
    }

    /// <summary>Nobody waits for an answer for ever, and each one is what the client can read.</summary>
    [Fact]
    public void EveryEventIsAnswered()
    {
        // Without a folder, and with the content that all tests share.
        LocalPlayer player = new(_content, null);
        var services = (player.Progression, player.Services).Services;
        List<string> faults = [];
        foreach (var (service, type) in new (object, Type)[] { (services.gameEventService, typeof(IGameEventService)), (services.playerEventService, typeof(IPlayerEventService)) })
        {
            // Takes the methods from the interface by name, so a new event is tested as soon as
            // its kind is known.
            foreach (var method in type.GetMethods().Where(method => GameEvents.Kinds.ContainsKey(method.Name)))
            {
                List<(object? Answer, Error? Error)> answers = [];
                // Every callback among the parameters writes into the same list, so a second
                // answer is noticed as well as a missing one.
                method.Invoke(service, [.. method.GetParameters().Select(parameter => Make(parameter.ParameterType, (answer, error) => answers.Add((answer, error))))]);
                services.Settle();
                // An event without a callback has nobody to answer; it is enough that sending it
                // and settling do not throw.
                if (!method.GetParameters().Any(parameter => parameter.ParameterType.IsAssignableTo(typeof(Delegate)))) continue;
                // A refusal with a code of its own counts as an answer, since the arguments are
                // made up. A success without content, an internal error or an unreadable response
                // does not.
                if (answers is not [var (answer, error)]) faults.Add($"{method.Name} was answered {answers.Count} times");
                else if (error is null ? answer is null : error.errorCode is "internal" or "invalid_response" or null) faults.Add($"{method.Name}: {error}");
            }
        }
        // The faults are gathered first, so one run names all the events that fail.
        Assert.Empty(faults);
    }

    /// <summary>
    /// Makes an argument of the given type. The order matters: the particular types come before the
    /// general rule at the end, which gives a default object, or null where there is no constructor
    /// without parameters.
    /// </summary>
    private static object? Make(Type type, Action<object?, Error?> done)
    {
        // Must stand before the test for delegates, as this one has no type argument to pass on to
        // Listen. It brings no answer either, so it reports one that is not null, or success would
        // look like a fault.
        if (type == typeof(EventCallback)) return new EventCallback(error => done("", error));
        if (type.IsAssignableTo(typeof(Delegate)))
            return typeof(ServerTests).GetMethod(nameof(Listen), BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(type.GetGenericArguments()).Invoke(null, [done]);
        if (type == typeof(string)) return "merchant1";
        if (type == typeof(AItemId)) return new ItemInventoryId(_content.Config.items.Keys.First(), new(1));
        if (type == typeof(CompleteLocationParameterHelper)) return new CompleteLocationParameterHelper(new(new(), _statistics, [], [], []), 1, null, null, null, 0);
        if (type == typeof(ILootBattleState)) return new InGameLootBattleState();
        if (type == typeof(SendPlayerPowerConcern) || type == typeof(TrackPurchaseLocationConcern)) return Activator.CreateInstance(type, [null]);
        return type.IsValueType || type.GetConstructor([]) != null ? Activator.CreateInstance(type) : null;
    }

    /// <summary>
    /// Turns a typed callback into the untyped one. Make calls it by reflection, as the type is
    /// known only at run time.
    /// </summary>
    private static EventCallback<T> Listen<T>(Action<object?, Error?> done) => (answer, error) => done(answer, error);

    /// <param name="fate">None for a line on which nothing goes wrong, and a game that never crashes.</param>
    private string Play(string name, Random? fate)
    {
        const int Actions = 1000;
        var folder = Path.Combine(_folder, name);
        Directory.CreateDirectory(folder);
        // The same quests and products for both.
        File.WriteAllText(Path.Combine(folder, "localbackend.json"), """{"version": 1, "seed": "test"}""");
        Game game = new(folder, fate);
        // The same seed for both runs, and apart from the source of the faults, so a fault cannot
        // change which action comes next.
        Random dice = new(3);
        for (var i = 0; i < Actions; i++)
        {
            game.Act(dice);
            game.Player.Update();
            // Drawn after each action whatever happened, which makes about 20 restarts in 1000
            // actions.
            if (dice.Next(50) == 0) game.Restart();
        }
        // What is still under way must arrive and be taken in by the player before the two runs
        // can be compared.
        game.Settle();
        game.Player.Update();
        return game.Describe();
    }

    private sealed partial class Game
    {
        private readonly string _folder;
        /// <summary>
        /// Goes on over restarts, so a new start does not repeat the same faults.
        /// </summary>
        private readonly Random? _fate;
        private readonly TestClock _clock = new(_start);
        public TestClock Clock => _clock;
        private readonly TestRandom _random = new();
        /// <summary>
        /// Moves on by a hundredth each time it is read: waiting costs no real time, and a hundred
        /// readings make a second.
        /// </summary>
        private double _seconds;

        public LocalPlayer Player = null!;
        /// <summary>
        /// Belongs to the game and not to the player, so it outlives each restart and covers the
        /// whole run.
        /// </summary>
        private readonly List<string> _done = [];

        public Game(string folder, Random? fate)
        {
            (_folder, _fate) = (folder, fate);
            Start();
        }

        /// <summary>
        /// Asks the player at each use, so it stays right after Start has replaced it.
        /// </summary>
        private UserProgression P => Player.Progression;

        /// <summary>The one before was killed.</summary>
        public void Start()
        {
            // Nothing is saved or settled first, so whatever the last player had not written is
            // lost. Clock, random source and seconds are handed on and do not begin again.
            Player = new(_content, _folder, new(Time: _clock, Random: _random, Now: () => _seconds += 0.01));
            // Set before the first Settle, so that connecting already goes over the bad line.
            if (_fate != null) Player.Services.webSender.Line = line => new BadLine(line, _fate);
            Settle();
            P.FeatureUnlocker.ForceDownloadDLC();
            P.productsProgression.FetchMerchantProductsIfNeeded();
            Settle();
        }

        /// <summary>
        /// Sorted by id, so that the same number drawn picks the same product in both runs.
        /// </summary>
        public List<MerchantShopProduct> Products =>
            [.. P.productsProgression.GetPurchasableProducts().GetProducts().OfType<MerchantShopProduct>().OrderBy(it => it.productId.GetStringValue(), StringComparer.Ordinal)];

        public void Settle()
        {
            var services = (Player.Progression, Player.Services).Services;
            // Goes on while there is no connection, while something is being sent and after an
            // error, as a bad line may recover. The limit turns endless waiting into a failed
            // test.
            for (var i = 0; i < 100_000 && (!services.IsConnected() || services.GetSyncStatus() is SyncStatus.Synchronizing or SyncStatus.ErrorReachingServer); i++) services.Update();
            Assert.True(services.IsConnected());
        }

        public void Act(Random dice)
        {
            // Each draws as often, whatever comes of it.
            var (kind, a, b) = (dice.Next(14), dice.Next(1000), dice.Next(1000));
            switch (kind)
            {
                case <= 4:
                    // The battle lies between 1 and the next one open: with NextBattle 3, an a of
                    // 500 leaves 2 and gives battle 3.
                    Player.EndBattle(a % Player.NextBattle + 1, b % 4, b % 2 == 0, P.UnitProgression.GetUnlockedUnitIds().Take(3).ToDictionary(hero => hero, _ => b), _statistics);
                    Did("battle");
                    break;
                case 5:
                    P.resourceProgression.AddResourceLocally(ResourceType.gold, a);
                    P.resourceProgression.AddResourceLocally(ResourceType.gems, b);
                    P.UnitProgression.UnlockAllPendingUnits();
                    while (P.playerProgression.HasUnclaimedPowerLevelUp()) Did("power level", P.playerProgression.ClaimPowerLevelUp());
                    break;
                case 6:
                    // What can be claimed must be known for certain first, or a late answer would
                    // make the two runs choose differently.
                    Settle();
                    if (P.questProgression.CanDailyLoginBonusBeClaimedToday()) Did("login bonus", P.questProgression.ClaimDailyLoginBonus(out _));
                    break;
                case 7:
                    Settle();
                    var claimable = P.questProgression.GetRegularQuestModels().Where(quest => quest.IsClaimable()).Select(quest => quest.Id).ToList();
                    // An answer to the first one may be on its way when the next is claimed, and somebody tries to be paid twice.
                    for (var i = 0; i < claimable.Count * 3; i++)
                    {
                        // Goes round three times: two quests are claimed as 0, 1, 0, 1, 0, 1. A
                        // claim that gives null is not logged.
                        Did("quest", P.questProgression.ClaimQuest(claimable[i % claimable.Count]));
                        // One to five turns, so that the next claim meets the answer at different
                        // stages.
                        for (var step = 0; step <= a % 5; step++) Player.Services.Update();
                    }
                    break;
                case 8:
                    Settle();
                    // The pattern on Count keeps the remainder from dividing by zero when there is
                    // no quest.
                    if (P.questProgression.GetRegularQuestModels() is { Count: > 0 } quests && quests[a % quests.Count] is var other && other.CanReplace() == QuestReplaceability.Possible)
                    {
                        P.questProgression.ReplaceQuest(other.Id);
                        Did("other quest");
                    }
                    break;
                case 9:
                    // Moves on by 0 to 11 hours, so days change in the course of a run and new
                    // quests and products come.
                    _clock.Now = _clock.Now.AddHours(a % 12);
                    Settle();
                    P.questProgression.FetchQuests();
                    P.productsProgression.ForceUpdateMerchantProducts("merchant");
                    Settle();
                    break;
                case 10 or 11:
                    P.productsProgression.FetchMerchantProductsIfNeeded();
                    Settle();
                    var products = Products;
                    if (products.Count > 0 && products[a % products.Count] is { } product) Did("product", P.productsProgression.PurchaseMerchantProduct(product.productId, product.merchantId!, out _));
                    break;
                case 12:
                    Ascend(a);
                    break;
                default:
                    foreach (var achievement in P.AchievementProgression.GetAllAchievements().ToList()) Did("achievement", P.AchievementProgression.ClaimReward(achievement.Id, isCheat: false));
                    break;
            }
        }

        /// <summary>The choice comes later, and the game may have ended before.</summary>
        private void Ascend(int a)
        {
            // Takes the choices left by earlier calls, with the first item of each, before a new
            // one is made below.
            foreach (var waiting in P.InboxProgression.GetInboxItems().OfType<DelayedItemAscensionDraftInboxItem>().ToList())
            {
                Settle();
                Did("better item", P.itemProgression.ClaimAscendItem(waiting.id, waiting.itemConfigIdA, ""));
            }
            GiveAwayItem(a);
            Player.Update();
            // For every third number the game ends between the ascension and the choice, which
            // must then come after the start.
            if (a % 3 == 0) Restart();
            Settle();
        }

        public void GiveAwayItem(int a)
        {
            // Only rarities below Legendary, so that there is a higher one to ascend to.
            var kinds = _content.Config.items.Where(item => item.Value.rarity < ItemRarity.Legendary).Select(item => item.Key).ToList();
            var item = P.itemProgression.CreateAndGetInventoryItem(kinds[a % kinds.Count])!;
            P.resourceProgression.AddResourceLocally(ResourceType.gold, 10_000);
            P.resourceProgression.AddResourceLocally(ResourceType.dust, 10_000);
            foreach (var rarity in Enum.GetNames<ItemRarity>()) P.resourceProgression.AddResourceLocally(ResourceCategory.ItemAscensionResource, rarity, 4);
            while (P.itemProgression.CanUpgrade(item.ItemId!) == OperationRequirements.Ready) item = P.itemProgression.UpgradeItem(item.ItemId!)!;
            // Comes after the upgrades, which go on until no further one is ready. The choice
            // itself is not made here but arrives in the inbox.
            if (P.itemProgression.AscendItem(item.ItemId!, _ => { }) == ItemAscensionStatus.OK) Did("ascension");
        }

        /// <summary>On a bad line nobody has answered yet.</summary>
        public void Restart()
        {
            // On a good line all is answered and taken in before the end. On a bad one the game
            // stops in the middle of things.
            if (_fate == null)
            {
                Settle();
                Player.Update();
            }
            Start();
        }

        /// <summary>
        /// The hour of the clock goes in as well, so both runs must have done the same at the same
        /// time and in the same order.
        /// </summary>
        private void Did(string what) => _done.Add($"{_clock.Now:M-d HH} {what}");

        /// <summary>
        /// A null result means that nothing was given, so only deeds with an effect get into the
        /// log.
        /// </summary>
        private void Did(string what, object? result)
        {
            if (result != null) Did(what);
        }

        /// <summary>All that is saved, but for ids and times that are new each time.</summary>
        public string Describe() => $"{string.Join("\n", _done)}\n{Ids().Replace(File.ReadAllText(Path.Combine(_folder, "user_progression_local.json")), "ID").Replace("{", "\n{")}";

        /// <summary>
        /// Hides ids of eight hex digits, a dash and 27 more characters, times written as Date(...)
        /// and numbers of 39 digits. Anything else that differs between two runs makes the
        /// comparison fail.
        /// </summary>
        [GeneratedRegex(@"[0-9a-f]{8}-[0-9a-f-]{27}|Date\(\d+\)|\d{39}")] private static partial Regex Ids();
    }
}
