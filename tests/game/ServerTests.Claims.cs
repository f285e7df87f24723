/*
 * Runs every way of getting a reward through every trouble and demands that its gain arrives
 * exactly once. A claim says how to prepare the player, how to take the reward, how to measure it
 * and by how much the measure must rise; a trouble gets the taking as an action and sets the
 * mishap around it. The test prepares and saves the player, lets the trouble happen, then claims
 * again and again, also after a new start. The claims lean on the letters, chests, prices and
 * drops that LoadContent puts into the shared content.
 */
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed partial class ServerTests
{
    private const int Present = 500;
    private const string ServerChest = "buyServerChest", Merchant = "merchant1", Portal = "summoningPortal1";

    /// <summary>What can be claimed: how the player comes to it, how it is claimed, and what there is to see of it afterwards.</summary>
    private sealed record Claim(Action<Game> Prepare, Action<Game> Take, Func<Game, int> Worth, int Gain);

    /// <summary>
    /// The lambdas run long after this field is filled, so some may look up another entry here, as
    /// those do that end with taking a delivery. Worth is read twice and only the difference
    /// counts, so what the player had before does not matter.
    /// </summary>
    private static readonly Dictionary<string, Claim> _claims = new()
    {
        ["quest"] = new(
            game =>
            {
                // The right side is read before anything is assigned, so the first task of each
                // quest ends exactly at its own target.
                foreach (var quest in game.Quests) (quest.rewards, quest.tasks[0].amount) = ([$"gold:{Present}"], quest.tasks[0].target);
                foreach (var task in game.Quests[0].tasks) task.amount = task.target;
            },
            game => game.Player.Progression.questProgression.ClaimQuest(game.First), Gold, Present),
        ["login bonus"] = new(
            game => game.Player.Data.quests.dailyLoginBonus!.rewards![0].reward = $"gold:{Present}", game =>
            {
                // Take is called many times over, so it asks first and does nothing once the bonus
                // of the day is gone.
                if (game.Player.Progression.questProgression.CanDailyLoginBonusBeClaimedToday()) game.Player.Progression.questProgression.ClaimDailyLoginBonus(out _);
            }, Gold, Present),
        ["chest of the quests"] = new(
            game => game.Player.Data.quests.xp = game.Player.Progression.questProgression.GetXpNeededForLevelUp()!.Value, game => game.Player.Progression.questProgression.ClaimPendingQuestLevelUp(),
            game => (int)game.Player.Progression.questProgression.GetQuestLevel().GetValue(), 1),
        ["letter"] = new(_ => { }, game => game.TakeLetters(deleteThem: false), Gold, Present * 2),
        ["letter that is thrown away"] = new(_ => { }, game => game.TakeLetters(deleteThem: true), Gold, Present * 2),
        ["delivery"] = new(
            game => game.Player.Progression.InboxProgression.AddInboxItemLocallyIfNotExistent(new DelayedRewardsInboxItem
            {
                id = new("delivery"), type = nameof(InboxItemType.delayedRewards),
                rewards = [new() { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = "gold", amount = Present }],
            }),
            game =>
            {
                // Copied to a list first, since claiming can change the inbox that is being walked
                // through.
                foreach (var item in game.Player.Progression.InboxProgression.GetInboxItems().OfType<DelayedRewardsInboxItem>().ToList())
                    game.Player.Progression.productsProgression.ClaimDelayedRewards(new(item));
            }, Gold, Present),

        ["honour of a hero"] = new(game => game.Player.Data.waves.SetHonorYourHeroesData(7, 0, [game.Honoured]), game =>
        {
            // The shards come as a delayed delivery, so the claim is complete only when the inbox
            // has been emptied as well.
            game.Player.Progression.WavesProgression.ClaimRewardsOfHonorYourHeroes(game.Honoured, null);
            _claims!["delivery"].Take(game);
        }, game => game.Player.Progression.resourceProgression.GetResourceAmount(ResourceCategory.Shards, game.Honoured.Id), 3),

        // There is money for one of each.
        ["product of the shop"] = new(game => game.SetGems(20), game => game.Buy("gold1"), Gold, 1000),
        ["chest that only the server opens"] = new(game => game.SetGems(50), game =>
        {
            // Buy takes the delivery itself if the answer reaches it. If the game ended before,
            // the next line finds it in the inbox.
            game.Buy(ServerChest);
            _claims!["delivery"].Take(game);
        }, Gold, Present),
        ["gift of the merchant"] = new(
            game => game.Gift.reward = new() { type = RewardType.Resource, resourceCategory = ResourceCategory.Global, id = "gold", amount = Present },
            game => game.Player.Progression.productsProgression.PurchaseMerchantProduct(game.Gift.id, Merchant, out _), Gold, Present),
        ["offer"] = new(
            game =>
            {
                MadeUpPlayer.BeginLiveEvent(game.Player, "dailyGift", daysAgo: 0);
                game.SetGems(10);
            },
            game =>
            {
                foreach (var offer in game.Player.Progression.productsProgression.GetPurchasableProducts().GetProducts().OfType<OfferProduct>().Where(it => it.TryGetProductId() == "offerBooks"))
                    game.Player.Progression.productsProgression.PurchaseOfferProduct(offer.offerProductId, adPurchase: false);
            }, game => game.Player.Progression.consumablesProgression.GetAllXpBooks().Find(book => book.Id == "xpBookUncommon")!.GetAmount(), 10),
        ["rank in an event"] = new(
            game =>
            {
                // The event began four and a half days ago. The points must be set before the rank
                // is asked for, as they decide the place.
                MadeUpPlayer.BeginLiveEvent(game.Player, "duels", daysAgo: 4.5).GetComponent<SyncPvpEventModuleData>()!.points = 1000;
                // It was over as soon as it began, and the place without these points would be final.
                game.Player.Data.leaderboards.Reset();
                // On this first call the ranks have just been reset, so it serves to ask for them;
                // the answer comes during Live, and the next call can claim.
                game.TakeRank();
            },
            game => game.TakeRank(), Gold, Present),
        ["summon"] = new(
            game =>
            {
                // Without gems the single token is the only means of paying, so a second summon
                // cannot be bought honestly and spoil the count.
                game.SetGems(0);
                game.Player.Progression.resourceProgression.SetResourceLocally(ResourceType.summoningToken, 1);
            },
            game => game.Player.Progression.productsProgression.SummonFromPortalIfAffordable(Portal, null, false, null), Gold, Present),
    };

    /// <summary>What goes wrong around a claim.</summary>
    private static readonly Dictionary<string, Action<Game, Action>> _troubles = new()
    {
        ["two taps"] = (_, take) =>
        {
            take();
            take();
        },
        ["the game ends before anything is written"] = (game, take) =>
        {
            // Nothing runs between taking and starting, so the new game reads the progress that
            // the test kept before the trouble.
            take();
            game.Start();
        },
        ["the game ends when only the server knows"] = (game, take) =>
        {
            take();
            // Settle turns only the services and not the player, so the messages go out while the
            // progress is not kept here.
            game.Settle();
            game.Start();
        },
        ["the game ends when only the player's progress is written"] = (game, take) =>
        {
            take();
            // The reverse order: the progress is kept before the services get a turn to send the
            // claim.
            game.Player.Keep();
            game.Start();
        },
        ["an older answer comes late"] = (game, take) =>
        {
            LateLine? line = null;
            // Remembers the line that the services are given, so that it can be opened later. The
            // two fetches are answered from the state before the claim, and those answers are held
            // back until after it.
            game.Player.Services.webSender.Line = to => line = new(to);
            game.Player.Progression.questProgression.FetchQuests();
            game.Player.Progression.InboxProgression.FetchNewState();
            for (var i = 0; i < 5; i++) game.Player.Services.Update();
            take();
            for (var i = 0; i < 5; i++) game.Player.Services.Update();
            // Without an answer held back, the case would pass and prove nothing.
            Assert.True(line!.HasWaiting);
            line.IsOpen = true;
        },
        ["all but the player's progress is lost"] = (game, take) =>
        {
            take();
            game.Player.Keep();
            // Must follow Keep: from here on, only the saved progress can tell that the reward was
            // taken.
            foreach (var file in Directory.GetFiles(game.Folder).Where(file => !file.Contains("user_progression"))) File.Delete(file);
            game.Start();
        },
    };

    /// <summary>
    /// All pairs by name: 13 claims and 6 troubles make 78 cases. A new entry in either table is
    /// tested without further work.
    /// </summary>
    public static IEnumerable<object[]> ClaimsInTrouble => _claims.Keys.SelectMany(claim => _troubles.Keys.Select(trouble => new object[] { claim, trouble }));

    /// <summary>Once, and not less than that.</summary>
    [Theory, MemberData(nameof(ClaimsInTrouble))]
    public void NothingIsGivenTwice(string claim, string trouble)
    {
        var it = _claims[claim];
        Game game = new(_folder, null);
        // Quests open a little later.
        for (var battle = 1; battle <= 8; battle++) game.Player.EndBattle(battle, 3, false, [], _statistics);
        MadeUpPlayer.GoOn(game.Player);
        it.Prepare(game);
        // Fixed once, so that later claims name the same quest even when another has moved to the
        // front of the list.
        game.First = game.Quests[0].id;
        game.Live();
        // Measured after Live, so that whatever the preparation itself brings in is not taken for
        // the gain.
        var before = it.Worth(game);
        game.Player.Keep();

        _troubles[trouble](game, () => it.Take(game));
        // Each round lets answers arrive before it claims again. A reward that was held back gets
        // its chance to come, and one already paid gets its chance to be paid twice.
        for (var i = 0; i < 3; i++)
        {
            game.Live();
            it.Take(game);
        }
        game.Live();
        game.Start();
        game.Live();
        it.Take(game);
        // Equality catches both faults: a gain of 500 fails as 0 when lost and as 1000 when
        // doubled.
        Assert.Equal(before + it.Gain, it.Worth(game));
    }

    private static int Gold(Game game) => game.Player.Progression.resourceProgression.GetResourceAmount(ResourceType.gold);

    private sealed partial class Game
    {
        public string Folder => _folder;
        public List<QuestData> Quests => Player.Data.quests.quests!;

        /// <summary>The quest that is claimed.</summary>
        public QuestId First { get; set; }

        /// <summary>
        /// The first product without a price, be its cost missing or zero.
        /// </summary>
        public MerchantProductConfigDto Gift => Player.Data.products.merchants![Merchant].products!.Find(it => it.cost is not { amount: > 0 })!;
        public IUnitModel Honoured => P.UnitProgression.GetUnlockedUnits().MinBy(hero => hero.GetCurrentProgressionLevel())!;
        public void SetGems(int amount) => P.resourceProgression.SetResourceLocally(ResourceType.gems, amount);

        public void Buy(string product) => P.productsProgression.PurchaseProduct(new(product), new(null), result =>
        {
            if (result is OnlinePurchaseResult online) P.productsProgression.ClaimDelayedRewards(online.DelayedRewards);
        });

        /// <summary>Some frames pass, and all that was asked is answered.</summary>
        public void Live()
        {
            for (var i = 0; i < 20; i++) Player.Update();
            Settle();
            Player.Update();
        }

        public void TakeRank()
        {
            var (ranks, table) = (P.leaderboardProgression, Player.Data.liveEvents.liveEvents.Find(it => it.HasComponent<SyncPvpEventModuleData>())!.GetLeaderboardId()!);
            // Claims what is already known and only then asks anew, so a rank is paid one call
            // after its request at the earliest.
            foreach (var reward in ranks.GetUnclaimedRewards(table)) ranks.ClaimLeaderboardReward(table, reward.rewardScheduleId!);
            ranks.RequestLeaderboardState(table);
        }

        public void TakeLetters(bool deleteThem)
        {
            // Two letters of 500 each make the gain of 1000. Claiming comes before deleting, as a
            // deleted letter could no longer be claimed.
            foreach (var letter in P.InboxProgression.GetUserInboxItems().ToList())
            {
                P.InboxProgression.ClaimInboxItem(letter.id);
                if (deleteThem) P.InboxProgression.DeleteInboxItem(letter.id);
            }
        }
    }

    /// <summary>The server has answered, but nobody hears of it yet.</summary>
    private sealed class LateLine(IServerTransport to) : IServerTransport
    {
        public bool IsOpen { get; set; }
        public bool HasWaiting { get; private set; }

        public IMessageSocket OpenSocket(string url, IReadOnlyDictionary<string, string> headers) => to.OpenSocket(url, headers);
        /// <summary>
        /// The request reaches the server at once and its answer is fixed here, however late it is
        /// handed on. The line beneath must therefore answer immediately.
        /// </summary>
        public ITransportCall Send(TransportRequest request) => new Call(this, to.Send(request).TakeAnswer()!);

        private sealed class Call(LateLine line, TransportAnswer answer) : ITransportCall
        {
            public TransportAnswer? TakeAnswer()
            {
                if (line.IsOpen) return answer;
                line.HasWaiting = true;
                return null;
            }

            /// <summary>
            /// A timeout opens the whole line, so the other calls on it are answered too.
            /// </summary>
            public void ForceTimeout() => line.IsOpen = true;
        }
    }
}
