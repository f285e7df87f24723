/*
 * Simulates a made-up player against the real game rules, to see how fast he advances and where
 * his resources come from and go. A day is a row of visits; in each one the player collects
 * rewards, improves heroes, then raids or fights until his minutes, his energy or his sensible
 * battles run out. Battles are not played but drawn from the odds table, and the made-up result is
 * handed to the campaign like a real one. Simulated time is kept here and pushed into the game's
 * global clock, so two players can't take turns within a visit. Actions that bring or cost
 * something pass through the ledger.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln;

/// <param name="Visits">At which hours the player comes each day, and for how many minutes.</param>
/// <param name="Saves">Whether he saves rare things and improves only his best heroes.</param>
/// <param name="IsNew">Whether he knows neither raids nor the shop, and crafts nothing.</param>
public sealed record PlayerHabits(string Name, (double Hour, double Minutes)[] Visits, bool Saves = false, bool IsNew = false);

/// <summary>A made-up player who plays the game by its real rules. Only the results of battles are drawn, from their known odds.</summary>
public sealed class EconomyPlayer
{
    /// <summary>
    /// The last two values serve the energy reserve in RaidOnce: each 4 minutes left in a visit
    /// count as one fight of 6 energy.
    /// </summary>
    private const int Team = 5, Bench = 3, MinutesOfFight = 4, EnergyOfFight = 6;
    /// <summary>
    /// Simulated seconds, not real ones. A battle of 6 rounds with 5 heroes and 4 enemies takes 35
    /// + 6 * (5 * 8 + 4 * 2.5) = 335 seconds.
    /// </summary>
    private const double SecondsOfHero = 8, SecondsOfEnemy = 2.5, SecondsAroundBattle = 35, SecondsOfTap = 4;
    private static readonly DateTime _usualStart = new(2030, 1, 1, 0, 0, 0, DateTimeKind.Utc);
    private static readonly TrackPurchaseLocationConcern _concern = new(null);

    private readonly OddsTable _odds;
    private readonly PlayerHabits _habits;
    private readonly Random _random;
    private readonly double _skill;
    private readonly LocalPlayer _player;
    private readonly GameContent _content;
    /// <summary>
    /// All battles of all campaigns in the order of the configuration. The position in this list is
    /// also the index into the odds table, so both must have the same order. Events and reports use
    /// the position plus 1.
    /// </summary>
    private readonly List<(ICampaignProgression Campaign, int Index)> _battles = [];
    /// <summary>
    /// Defeats by position in the battle list. Live empties it each day; after three defeats
    /// FightOnce leaves a battle alone until the next day.
    /// </summary>
    private readonly Dictionary<int, int> _defeatsToday = [];
    /// <summary>
    /// Reward id to urgency, as FindNeeds last left it. It does not follow the heroes' progress by
    /// itself, so call FindNeeds before relying on it.
    /// </summary>
    private readonly Dictionary<string, double> _needs = [];
    private readonly DateTime _start;
    /// <summary>
    /// The simulated time. Whoever changes it must also hand it to TimeManager, as Spend and
    /// PlayVisit do, or the game would reckon with another time than this class.
    /// </summary>
    private DateTime _now;
    /// <summary>
    /// What is left of the current visit. It may fall below zero, because an action that has begun
    /// is finished.
    /// </summary>
    private double _minutesLeft;

    /// <summary>After how many minutes of play something happened for the first time.</summary>
    public readonly Dictionary<string, double> Firsts = [];
    /// <summary>
    /// A report is added after its day has ended. PlayVisit relies on this: an empty list means
    /// that the first day is still running.
    /// </summary>
    public readonly List<DayReport> Days = [];
    /// <summary>The player's state after each ten minutes of the first day.</summary>
    public readonly List<(int Won, int Energy, int Gold, int Gems, int Tickets, double BookXp, int PowerLevel, int Steps)> FirstDay = [];
    /// <summary>What each source gave and cost.</summary>
    public readonly SortedDictionary<string, SortedDictionary<string, double>> Ledger = [];
    /// <summary>
    /// Grows in Spend alone, so it counts time in the game and not the hours between visits.
    /// Firsts, FirstDay and the first-hour counters are measured by it.
    /// </summary>
    public double MinutesPlayed;
    public int Fights, Victories, Raids, Summons, FightsWithoutGain, FightsInFirstHour, GainlessInFirstHour;
    /// <summary>
    /// Sums the unused rest of those visits that ended because no open battle could be paid for.
    /// </summary>
    public double MinutesWithoutEnergy;
    /// <summary>The energy that was left after each visit, as a part of the most that he can have.</summary>
    public readonly List<double> EnergyLeft = [];
    /// <summary>The day on which each battle was won, by its number.</summary>
    public readonly Dictionary<int, double> WonOnDay = [];
    /// <summary>Raised before each battle that has not been won yet, with its number.</summary>
    public event Action<int>? FacesNewBattle;
    /// <summary>The number of a battle before which the player stops for good, so that somebody else can go on with it.</summary>
    public int StopsBefore { get; init; }
    /// <summary>
    /// Stays true once set. Later visits are skipped then, but PlayDay still adds a report for each
    /// day.
    /// </summary>
    public bool HasStopped { get; private set; }
    public TimeSpan Age => _now - _start;

    /// <param name="skill">A factor for the heroes' power: with 1.1 the player wins as often as the computer with heroes who are stronger by a tenth.</param>
    /// <param name="folder">Where the player's state is saved; without it it is lost.</param>
    /// <param name="start">The first day; without it an invented one.</param>
    public EconomyPlayer(GameContent content, OddsTable odds, PlayerHabits habits, int seed, double skill, string? folder = null, DateTime? start = null)
    {
        (_content, _odds, _habits, _random, _skill) = (content, odds, habits, new(seed), skill);
        // The clock must be set before the player is made, so that his creation begins at the
        // simulated start. The random numbers must be there too, as WithOwnLuck draws from them.
        _now = _start = start ?? _usualStart;
        TimeManager.SetTimeTravel(0, _start);
        _player = WithOwnLuck(() => new LocalPlayer(content, folder, new(Random: new RandomGenerator())));
        // Making the player has reset the clock to the real time. Letters and events for beginners would count their days from there.
        TimeManager.SetTimeTravel(0, _start);
        // The numbers of the battles come from this loop: campaigns in configured order, then
        // their battles from 0. Another order would pair battles with the odds of others.
        var campaigns = WithOwnLuck(() => P.campaignProgressions);
        foreach (var (type, campaign) in content.Config.battles.campaigns.InOrder)
            for (int i = 0; i < campaign.battles.Count; i++) _battles.Add((campaigns.GetCampaign(type, campaign.id)!, i));
    }

    /// <summary>Runs code with this player's own random numbers. The game draws a new seed for each reward and its server one for good, and both must not depend on other players.</summary>
    private T WithOwnLuck<T>(Func<T> act)
    {
        // The placeholder is overwritten inside the callback, which is how a result gets out of an
        // Action.
        T result = default!;
        // Each call takes one number from the player's own stream as the seed. An added or removed
        // call therefore shifts all later draws, and the same seed gives another course of play.
        Seeds.Repeat(_random.Next(), () => result = act());
        return result;
    }

    public UserProgression P => _player.Progression;
    public IUnitProgression Units => P.UnitProgression;
    private int Gold => P.resourceProgression.GetResourceAmount(ResourceType.gold);
    private int Gems => P.resourceProgression.GetResourceAmount(ResourceType.gems);
    private int Have(ResourceType type) => P.resourceProgression.GetResourceAmount(type);

    /// <summary>
    /// Counts from day 0 at each call. To go on with a player who has already played, call PlayDay
    /// with the next number instead.
    /// </summary>
    public void Play(int days)
    {
        for (int day = 0; day < days; day++) PlayDay(day);
    }

    /// <param name="day">The day, counted from 0.</param>
    public void PlayDay(int day) => Days.Add(WithOwnLuck(() => Live(day)));

    private DayReport Live(int day)
    {
        // The snapshots below must be taken before the first visit, since the report gives the
        // day's gain as the difference from them.
        _defeatsToday.Clear();
        var before = Progress();
        int won = Won, stars = Stars;
        // The hour is added to the start, so a visit at 18.5 on day 2 begins two days, 18 hours
        // and 30 minutes after it. Visits should be listed by rising hour, because each one sets
        // the clock to its own time.
        foreach (var (hour, minutes) in _habits.Visits)
            if (!HasStopped) PlayVisit(_start.AddDays(day).AddHours(hour), minutes);
        // The values are matched to DayReport by position, and most are whole numbers, so a
        // swapped pair would still compile. The Max calls need at least one unlocked hero.
        return new(
            day + 1, Won, Won - won, Stars, Stars - stars, Units.AmountOfUnlockedUnits(), BestPower(Team), P.playerProgression.GetCurrentPowerScore(), (int)P.playerProgression.GetPowerLevel(),
            Units.GetUnlockedUnits().Max(unit => unit.GetLevel()), Units.GetUnlockedUnits().Max(unit => unit.GetCurrentStarLevel()), Units.GetUnlockedUnits().Max(unit => unit.GetRank()),
            Progress() - before, Gold, Gems, Have(ResourceType.raidTicket), Have(ResourceType.summoningToken), Holdings());
    }

    public void Keep() => _player.Keep();

    /// <summary>
    /// Asks the campaigns anew at each use instead of keeping a counter, so it includes wins from
    /// before this object existed if the state was loaded from a folder.
    /// </summary>
    private int Won => _battles.Count(battle => battle.Campaign.HasWonLocation(battle.Index));

    private int Stars => _battles.Sum(battle => battle.Campaign.GetStarsOfLocation(battle.Index));

    /// <summary>Counts the steps that a player notices: levels, ranks, upgrades, stars, abilities and heroes.</summary>
    private int Progress() => Units.GetUnlockedUnits().Sum(unit => 5 + unit.GetLevel() + unit.GetRank() * 6 + unit.GetUpgrades().Count(upgrade => upgrade.Applied) + unit.GetCurrentProgressionLevel()
        + unit.GetPrimaryAbility().Level.GetValue() + unit.GetSecondaryAbility().Level.GetValue() + unit.GetItems().Sum(item => 1 + P.itemProgression.LevelOfItem(item.ItemId).GetValue()));

    /// <summary>
    /// Flattens all that the player owns into named sums, so that two snapshots can be compared by
    /// Book. Energy is not added here on purpose of its own; Book measures it separately.
    /// </summary>
    private SortedDictionary<string, double> Holdings()
    {
        SortedDictionary<string, double> held = [];
        // Adds instead of setting, because many entries share a name: all shards of all heroes,
        // for example, end in one sum.
        void Add(string name, double amount) => held[name] = held.GetValueOrDefault(name) + amount;
        foreach (var type in Enum.GetValues<ResourceType>()) if (Have(type) is > 0 and var amount) Add(type.ToString(), amount);
        // Global is left out because its resources were already added one by one under their own
        // names.
        foreach (var category in Enum.GetValues<ResourceCategory>())
            if (category is not (ResourceCategory.Global or ResourceCategory.Unknown))
                foreach (var (_, amount) in P.resourceProgression.GetAllAmountsOfCategory(category)) Add(category.ToString(), amount);
        foreach (var upgrade in P.UpgradeProgression.GetUpgrades()) Add("upgrades", upgrade.GetAmount());
        // Books are counted by their worth: 3 books of 50 XP add 150.
        foreach (var book in P.consumablesProgression.GetAllXpBooks()) Add("bookXp", book.GetAmount() * book.GetXp());
        foreach (var item in P.itemProgression.GetAllInventoryItems()) Add("items", item.Amount);
        return held;
    }

    /// <summary>Notes in the ledger what an action brings and costs.</summary>
    private T Book<T>(string source, Func<T> act)
    {
        // The ledger gets the difference between two snapshots, whatever the action itself
        // reports. If the action throws, nothing is noted.
        var before = Holdings();
        int stamina = P.staminaProgression.GetCurrentAmount();
        T result = act();
        var after = Holdings();
        if (!Ledger.TryGetValue(source, out var account)) Ledger[source] = account = [];
        // Takes names from both snapshots, since a resource that is used up is missing from the
        // second one and one that is new is missing from the first. With 500 gold before and 380
        // after, the account changes by -120.
        foreach (var name in before.Keys.Union(after.Keys))
            if (after.GetValueOrDefault(name) - before.GetValueOrDefault(name) is not 0 and var change) account[name] = account.GetValueOrDefault(name) + change;
        if (P.staminaProgression.GetCurrentAmount() - stamina is not 0 and var energy) account["stamina"] = account.GetValueOrDefault("stamina") + energy;
        // Counts the action even if it changed nothing, so that a sum divided by this gives the
        // average for one time.
        account["times"] = account.GetValueOrDefault("times") + 1;
        return result;
    }

    /// <summary>
    /// Lets play time pass. The clock, the rest of the visit and the total must move together, so
    /// actions call this rather than changing one of them.
    /// </summary>
    private void Spend(double seconds)
    {
        _now = _now.AddSeconds(seconds);
        _minutesLeft -= seconds / 60;
        MinutesPlayed += seconds / 60;
        TimeManager.SetTimeTravel(0, _now);
    }

    /// <summary>
    /// TryAdd keeps the earliest time, so callers may report the same thing as often as they like.
    /// </summary>
    private void First(string what) => Firsts.TryAdd(what, MinutesPlayed);

    private void PlayVisit(DateTime at, double minutes)
    {
        (_now, _minutesLeft) = (at, minutes);
        // The clock jumps to the hour of the visit before anything is refreshed, so that quests,
        // merchant and player are brought up to date for that hour.
        TimeManager.SetTimeTravel(0, _now);
        _player.Update();
        P.questProgression.RefreshStaleStateIfNeeded();
        P.productsProgression.FetchMerchantProductsIfNeeded();
        _player.Services.Settle();
        // Collecting comes before improving, so that the rewards can be spent at once.
        Collect();
        Improve();
        while (_minutesLeft > 0 && !HasStopped)
        {
            // Catches up on the samples: at 23 minutes there should be two. A loop is needed
            // because one long action can pass more than one mark.
            while (Days.Count == 0 && FirstDay.Count < (int)(MinutesPlayed / 10))
                FirstDay.Add((Won, P.staminaProgression.GetCurrentAmount(), Gold, Gems, Have(ResourceType.raidTicket), Holdings().GetValueOrDefault("bookXp"), (int)P.playerProgression.GetPowerLevel(), Progress()));
            // Raids go first and a fight follows if there was none. The visit ends when neither is
            // possible.
            if (!RaidOnce() && !FightOnce(out bool outOfEnergy))
            {
                // Stopping because the payable battles were lost too often today is not a lack of
                // energy and does not count here.
                if (outOfEnergy) MinutesWithoutEnergy += _minutesLeft;
                break;
            }
            Collect();
            Improve();
            Shop();
            _player.Update();
            _player.Services.Settle();
        }
        EnergyLeft.Add((double)P.staminaProgression.GetCurrentAmount() / P.staminaProgression.GetMaxAmount());
    }

    // Fighting

    private double BestPower(int count) => Units.GetUnlockedUnits().Select(unit => unit.GetPower()).OrderDescending().Take(count).Sum();
    /// <summary>
    /// Compares the battle with the power of as many of the best heroes as it admits, after the
    /// factor for skill.
    /// </summary>
    private double Margin(int battle) => _odds.Margin(battle, BestPower(_odds.Battles[battle].Heroes) * _skill);
    /// <summary>
    /// The logistic curve: a margin of 0 gives 0.5, 1.39 about 0.8 and 3.5 about 0.97.
    /// </summary>
    private double Chance(int battle) => 1 / (1 + Math.Exp(-Margin(battle)));

    /// <summary>
    /// The pattern with var matches each time and merely names the two parts. A battle is open if
    /// its place is reached and the one before it in the same campaign is won; the first has none
    /// before it.
    /// </summary>
    private bool IsOpen(int battle) => _battles[battle] is var (campaign, i) && !campaign.IsLocked() && campaign.IsLocationReached(i) && i < campaign.GetNumberOfLocations()
        && (i == 0 || campaign.HasWonLocation(i - 1));

    private bool CanPay(int battle) => _battles[battle] is var (campaign, i) && campaign.HasStaminaToPlayCampaignBattle(i) && campaign.HasTokensToPlayCampaignBattle(i);

    /// <summary>Raids a won battle, which brings its loot without a fight, for shards that a hero needs.</summary>
    private bool RaidOnce()
    {
        // A beginner does not raid, and a player who saves does so from 10 tickets on.
        if (_habits.IsNew || _habits.Saves && Have(ResourceType.raidTicket) < 10) return false;
        var open = Enumerable.Range(0, _battles.Count).Where(battle => IsOpen(battle) && CanPay(battle)
            && _battles[battle] is var (campaign, i) && campaign.IsRaidEnabledForLocation(i) && campaign.HasTicketsToRaidBattle(i)).ToList();
        // Keeps enough energy for the fights of this visit.
        int needed = (int)Math.Ceiling(_minutesLeft / MinutesOfFight) * EnergyOfFight;
        // With 20 minutes left, 5 fights need 30 energy, so a raid takes place from 36 energy on.
        if (open.Count == 0 || P.staminaProgression.GetCurrentAmount() - needed < EnergyOfFight) return false;
        // RaidValue reads the needs, so they must be fresh before the best battle is chosen.
        FindNeeds();
        var best = open.MaxBy(RaidValue);
        Book("raid", () => _battles[best].Campaign.RaidLocation(_battles[best].Index));
        Raids++;
        First("first raid");
        Spend(SecondsOfTap * 1.5);
        return true;
    }

    /// <summary>How much the loot of a battle helps the heroes who fight.</summary>
    private double RaidValue(int battle) => battle * 0.001 + Expect(_battles[battle].Campaign.GetCampaignBattle(_battles[battle].Index)!.loot).Sum(reward => reward.Value * _needs.GetValueOrDefault(reward.Key));

    /// <summary>Finds out what the best heroes lack for their next steps, and how urgently.</summary>
    private void FindNeeds()
    {
        // Starts from nothing, so that needs which have been met since the last call disappear.
        _needs.Clear();
        // Keeps the greatest urgency instead of a sum: a part that three heroes lack is no more
        // urgent than for the one who needs it most.
        void Need(string name, double value) => _needs[name] = Math.Max(_needs.GetValueOrDefault(name), value);
        var heroes = Units.GetStrongestPlayerUnits(Team + Bench);
        foreach (string hero in heroes)
        {
            // The first five fight, so their needs count fully; those of the bench count 0.3.
            double weight = heroes.IndexOf(hero) < Team ? 1 : 0.3;
            foreach (var upgrade in Units.GetUpgradesForUnit(hero).Where(upgrade => !upgrade.Applied && upgrade.UpgradeId != null))
            {
                // Skips slots whose extra requirements are not met, as loot would not fill them,
                // and upgrades that the player already has.
                if (Units.CanUpgradeBeApplied(hero, upgrade.Index) == OperationRequirements.MissingExtraRequirements || P.UpgradeProgression.HasUpgrade(upgrade.UpgradeId!)) continue;
                // What can't be crafted must be found itself. For the rest, the missing parts are
                // what counts, not the finished upgrade.
                if (!P.UpgradeProgression.IsCraftable(upgrade.UpgradeId!)) Need(upgrade.UpgradeId!, weight);
                else foreach (string part in CraftingPlan.For(P.UpgradeProgression, upgrade.UpgradeId!, includeItself: false).Missing.Keys) Need(part, weight);
            }
            // The key joins category and id in the form in which IsWanted asks for it. Shards
            // weigh 1.5 and other things 2 times the hero's weight; global resources such as gold
            // are left out.
            foreach (var cost in Units.GetUnit(hero).GetUnitProgressionChangeCosts() ?? [])
                if (cost.Category != ResourceCategory.Global && !P.resourceProgression.HasResourceAmount(cost.Category, cost.Id ?? "", cost.Amount))
                    Need($"{cost.Category.ToConfigString()}_{cost.Id}", weight * (cost.Category == ResourceCategory.Shards ? 1.5 : 2));
            // Abilities that are behind the hero's level add their costs at 0.7, below those of
            // the next star.
            foreach (bool isPrimary in (bool[])[true, false])
                if (Units.GetAbilityLevel(hero, isPrimary, true).GetValue() < Units.GetUnit(hero).GetLevel())
                    foreach (var cost in Units.AbilityUpgradeCosts(hero, isPrimary).Resources)
                        if (cost.Category != ResourceCategory.Global && !P.resourceProgression.HasResourceAmount(cost.Category, cost.Id ?? "", cost.Amount))
                            Need($"{cost.Category.ToConfigString()}_{cost.Id}", weight * 0.7);
        }
        // Shards of heroes who are still missing get 0.6: more than the needs of the bench for
        // upgrades, less than those of the team.
        foreach (string hero in _content.Config.units.lineup.Keys) if (!Units.HasUnitUnlocked(hero)) Need($"shards_{hero}", 0.6);
    }

    /// <summary>
    /// Gives the average loot of one victory by reward id. Missing loot gives an empty result, and
    /// empty references are skipped.
    /// </summary>
    private Dictionary<string, double> Expect(CampaignLevelLootConfigDto? loot)
    {
        Dictionary<string, double> result = [];
        foreach (string reward in (loot?.Base ?? []).Append(loot?.chanceOf ?? "")) if (reward != "") Expect(reward, 1, result, 0);
        return result;
    }

    /// <summary>
    /// Follows a reference through nested drop tables and adds up what comes out at the ends. The
    /// factor holds how often the reference is expected to drop.
    /// </summary>
    private void Expect(string reference, double times, Dictionary<string, double> result, int depth)
    {
        var info = P.LootProgression.GetDropTableInfo(reference);
        // Average amount times probability: 2 to 4 pieces with a chance of 1 in 5 give 3 * 1 / 5 =
        // 0.6. The 2.0 makes the whole product a double, so the division by the odds does not cut
        // off the fraction.
        times *= (info.MinAmount + info.MaxAmount) / 2.0 * info.ProbabilityChance / info.ProbabilityOutOf;
        // A name without a table is a real reward. The limit of depth ends tables that refer to
        // each other in a circle; the table's own name is then booked as the reward.
        if (depth > 8 || !_content.Config.loot.dropTables.TryGetValue(info.RewardId, out var table))
        {
            result[info.RewardId] = result.GetValueOrDefault(info.RewardId) + times;
            return;
        }
        int level = (int)P.playerProgression.GetPowerLevel();
        // Leaves out entries that this player can't get yet, so their weight does not lower the
        // share of the others.
        var entries = table.rewards.FindAll(entry => entry.minPowerLevel.GetValue() <= level && (string.IsNullOrEmpty(entry.heroUnlocked) || Units.HasUnitUnlocked(entry.heroUnlocked)));
        if (entries.Count == 0) return;
        // In such a table just one entry applies, the one with the highest level that the player
        // has reached.
        if (table.type == LootProgression.TABLE_TYPE_POWER_LEVEL) entries = [entries.MaxBy(entry => entry.minPowerLevel.GetValue())!];
        // If everything drops, each entry counts fully. Otherwise the weights are shares: with
        // weights 1 and 3, a factor of 2 is split into 0.5 and 1.5.
        double total = table.type == LootProgression.TABLE_TYPE_DROP_ALL ? 1 : entries.Sum(entry => entry.weight);
        foreach (var entry in entries)
            Expect(entry.reward, times * Math.Max(1, (entry.amountMin + entry.amountMax) / 2.0) * (table.type == LootProgression.TABLE_TYPE_DROP_ALL ? 1 : entry.weight) / total, result, depth + 1);
    }

    /// <summary>
    /// Picks a battle by falling preference: a new one, one for missing stars, a sure one with
    /// useful loot, or else the likeliest. Returns false if nothing can be fought.
    /// </summary>
    private bool FightOnce(out bool outOfEnergy)
    {
        var open = Enumerable.Range(0, _battles.Count).Where(IsOpen).ToList();
        // Must be found out before the next line removes battles that were lost too often, or
        // defeats would be taken for a lack of energy.
        outOfEnergy = !open.Exists(CanPay);
        open.RemoveAll(battle => !CanPay(battle) || _defeatsToday.GetValueOrDefault(battle) >= 3);
        if (open.Count == 0) return false;
        var fresh = open.FindAll(battle => !_battles[battle].Campaign.HasWonLocation(_battles[battle].Index) && Chance(battle) > 0.3);
        // A margin above 3.5 means a chance of about 97 percent, as a victory without losses is
        // wanted here.
        var stars = open.FindAll(battle => _battles[battle].Campaign is var campaign && _battles[battle].Index is var i && campaign.HasWonLocation(i) && campaign.GetStarsOfLocation(i) < 3
            && Margin(battle) > 3.5);
        var safe = open.FindAll(battle => Chance(battle) > 0.8);
        // The needs matter just for the choice among sure battles, so they are not worked out when
        // a new battle or stars come first.
        if (fresh.Count + stars.Count == 0) FindNeeds();
        // Chances above 0.7 count as equal, and the lower number then wins. With 0.95 for battle
        // 12 and 0.75 for battle 8, the player takes battle 8.
        int chosen = fresh.Count > 0 ? fresh.OrderByDescending(battle => Math.Min(Chance(battle), 0.7)).ThenBy(battle => battle).First()
            : stars.Count > 0 ? stars.MaxBy(Margin)
            : safe.Count > 0 ? safe.MaxBy(RaidValue)
            : open.MaxBy(Chance);
        // StopsBefore counts from 1 and the choice from 0, so the default of 0 stops nobody. The
        // method still returns true, and the loop of the visit ends by HasStopped.
        if (fresh.Count > 0 && chosen + 1 == StopsBefore) HasStopped = true;
        else Fight(chosen, fresh.Count > 0 ? "new battle" : stars.Count > 0 ? "battle for stars" : "battle again");
        return true;
    }

    /// <summary>
    /// Draws the result first, then lets the campaign start and finish the battle with it, and
    /// lastly collects and spends what it brought.
    /// </summary>
    private void Fight(int number, string why)
    {
        var (campaign, index) = _battles[number];
        var odds = _odds.Battles[number];
        var heroes = Units.GetStrongestPlayerUnits(odds.Heroes);
        double margin = Margin(number);
        // The margin is read once, so the draw and the losses rest on the same strength. Whether
        // the battle is new must be asked before it is completed.
        bool won = _random.NextDouble() < 1 / (1 + Math.Exp(-margin)), isNew = !campaign.HasWonLocation(index);
        // A defeat means that all heroes fell. The rounds vary from 0.8 to 1.2 times the usual
        // number and are at least 1.
        int fallen = won ? _odds.DrawLosses(margin, _random) : heroes.Count, rounds = Math.Max(1, (int)Math.Round(odds.Rounds * (0.8 + 0.4 * _random.NextDouble())));
        // A victory leaves at least one hero standing, whatever number of losses was drawn.
        if (won) fallen = Math.Min(fallen, heroes.Count - 1);
        // With an enemy power of 10000 and 5 heroes, each gets 100 / 5 = 20 XP for a victory and
        // 12 for a defeat.
        int xp = (int)Math.Ceiling(Math.Ceiling(Math.Sqrt(odds.EnemyPower)) / heroes.Count * (won ? 1 : 0.6));
        // The heroes at the head of the list are taken as the fallen ones and get half, rounded
        // up: 11 of 21.
        var gained = heroes.Select((hero, i) => (hero, i < fallen ? (xp + 1) / 2 : xp)).ToDictionary();
        int progress = Progress();
        // Raised before the battle starts, so listeners see the player as he goes into it.
        if (isNew) FacesNewBattle?.Invoke(number + 1);
        Book(won ? why : "defeat", () =>
        {
            if (campaign.StartLocation(index, 0, heroes, null) is not { } battle) throw new InvalidOperationException($"battle {number + 1} does not start");
            // Notes the campaign, so that a person who goes on with this player finds the map there.
            P.campaignProgressions.SetLastPlayedCampaign(campaign.CampaignType, campaign.CampaignId);
            Spend(SecondsAroundBattle + rounds * (heroes.Count * SecondsOfHero + odds.Enemies * SecondsOfEnemy));
            // Stands in for the statistics of a real battle by answering each query by its
            // method's name. If the rules come to ask for something else, it needs a case here, as
            // the answer is null otherwise.
            var statistics = Answers.Create<IBattleStatisticQuery>((name, _) => name switch
            {
                nameof(IBattleStatisticQuery.GetTurnsStartedByPlayer) => rounds,
                nameof(IBattleStatisticQuery.GetAmountOfMainUnitsDeadOfPlayer) => fallen,
                nameof(IBattleStatisticQuery.GetAmountOfUnitsDefeatedByUnitsAndMachines) or nameof(IBattleStatisticQuery.GetDefeatedUnitsCount) => (int)Math.Round(odds.Kills * (won ? 1 : 0.5)),
                nameof(IBattleStatisticQuery.GetAmountOfUnitsDefeatedByRangedAttacks) => (int)Math.Round(odds.RangedKills * (won ? 1 : 0.5)),
                nameof(IBattleStatisticQuery.GetAmountOfAbilitiesUsedByUnitsAndMachines) => (int)Math.Round(odds.Abilities),
                nameof(IBattleStatisticQuery.GetTotalAmountUnitsGotHealed) => (int)Math.Round(odds.Healing),
                nameof(IBattleStatisticQuery.GetIdsOfDefeatedUnits) => campaign.GetCampaignBattle(index)!.GetAllEnemies(TeamId.Team1_Default).ToList(),
                nameof(IBattleStatisticQuery.GetLineupOfPlayer) or nameof(IBattleStatisticQuery.GetAllMainUnitIdsOfPlayer) => heroes.ToList(),
                _ => null!,
            });
            bool isQuick = won && rounds <= campaign.GetCampaignBattle(index)!.lightningVictory;
            BattleEnd end = new(battle, statistics, [], [], gained);
            // The fallen lower the rating: none gives 3, one gives 2, and two or more give 1.
            return won ? campaign.CompleteLocation(end, index, Math.Max(1, 3 - fallen), isQuick, 0, 0) : campaign.FailLocation(end, index, isSurrender: false);
        });
        P.campaignProgressions.MarkAllPendingLocationsAsReached();
        // The list is fixed before the loop, because unlocking changes the very condition by which
        // the campaigns are picked.
        foreach (var locked in P.campaignProgressions.IterateOverAllCampaigns().Where(other => other.HasPendingUnlock()).ToList())
        {
            locked.UnlockCampaign();
            locked.MarkAllPendingLocationsAsReached();
            First($"{locked.CampaignType} opens");
        }
        Fights++;
        if (won)
        {
            Victories++;
            // Days since the start with their fraction, so 1.5 is the middle of the second day.
            if (isNew) WonOnDay[number + 1] = (_now - _start).TotalDays;
        }
        else _defeatsToday[number] = _defeatsToday.GetValueOrDefault(number) + 1;
        if (!won) First("first defeat");
        // Rewards and improvements come before the comparison, so a fight also counts as a gain if
        // its loot made a step possible.
        Collect();
        Improve();
        bool gains = Progress() > progress;
        if (!gains) FightsWithoutGain++;
        // The time of this fight is already included, so a fight that ends after the first hour is
        // not counted in it.
        if (MinutesPlayed > 60) return;
        FightsInFirstHour++;
        if (!gains) GainlessInFirstHour++;
    }

    // Rewards that wait

    private void Collect()
    {
        while (P.playerProgression.HasUnclaimedPowerLevelUp()) Tap("power level", () => P.playerProgression.ClaimPowerLevelUp());
        // Claims the star chests part by part; the state is asked again after each claim, as one
        // part may have several waiting.
        foreach (var campaign in P.campaignProgressions.IterateOverAllCampaigns())
            for (int part = 0; part < campaign.Parts; part++)
                while (!campaign.IsLocked() && campaign.GetCampaignStarChestStateForPart(part).IsPendingClaim) Tap("star chest", () => campaign.ClaimStarChestForPart(part));
        if (P.FeatureUnlocker.HasUnlockedQuests())
        {
            if (P.questProgression.CanDailyLoginBonusBeClaimedToday()) Tap("login bonus", () => P.questProgression.ClaimDailyLoginBonus(out _));
            // Fixes the list first, since claiming changes which quests are claimable.
            foreach (var quest in P.questProgression.GetRegularQuestModels().Where(quest => quest.IsClaimable()).ToList()) Tap("quest", () => P.questProgression.ClaimQuest(quest.Id));
            while (P.questProgression.HasPendingQuestLevelUp()) Tap("quest level", () => P.questProgression.ClaimPendingQuestLevelUp());
        }
        foreach (var letter in P.InboxProgression.GetUserInboxItems().Where(item => item is IRewardedInboxItem { claimed: false }).ToList())
            Tap("letter", () => P.InboxProgression.ClaimInboxItem(letter.id));
        // Reads the current milestone anew in each round, so several reached milestones are
        // claimed in a row. An answer of null ends the loop.
        if (P.FeatureUnlocker.HasUnlockedAchievements())
            foreach (var achievement in P.AchievementProgression.GetAllAchievements().ToList())
                while (P.AchievementProgression.GetCurrentMilestoneIndex(achievement.Id) is var i && !P.AchievementProgression.HasClaimedReward(achievement.Id, i)
                    && P.AchievementProgression.GetCurrentProgress(achievement.Id) >= P.AchievementProgression.GetNeededProgress(achievement.Id, i)
                    && Tap("achievement", () => P.AchievementProgression.ClaimReward(achievement.Id, isCheat: false)) != null) { }
    }

    private T Tap<T>(string what, Func<T> act)
    {
        // The time passes before Book takes its first snapshot, so that what the passing time
        // changes is not credited to the reward.
        Spend(SecondsOfTap);
        First($"first {what}");
        return Book(what, act);
    }

    // Heroes

    private void Improve()
    {
        // Heroes who wait to be unlocked come first, so that they can take part in the ranking
        // below.
        foreach (string hero in _content.Config.units.lineup.Keys.Where(id => !Units.HasUnitUnlocked(id) && Units.IsPendingUnlock(id)).ToList())
            Change("new hero", () => Units.AscentOrEvolveOrUnlockUnit(hero));
        if (Units.AmountOfUnlockedUnits() > 2) First("third hero");
        if (Units.AmountOfUnlockedUnits() > 5) First("sixth hero");
        // Goes on until a whole round changes nothing, because one step can make others possible
        // and change the order of the heroes. This ends only if ImproveOnce returns true for real
        // changes alone.
        for (bool improved = true; improved;)
        {
            improved = false;
            var heroes = Units.GetStrongestPlayerUnits(_habits.Saves ? Team : Team + Bench);
            // The best five heroes come first; the others get what those can't use.
            foreach (string hero in heroes) while (ImproveOnce(hero, heroes.IndexOf(hero) < Team)) improved = true;
        }
        if (!_habits.Saves) Melt();
        // Spare gold goes to the heroes behind the bench: it begins above 4000 and stops at 3000,
        // so some is left for the best.
        if (!_habits.Saves && Gold > 4000)
            foreach (var hero in Units.GetUnlockedUnits().OrderByDescending(unit => unit.GetPower()).Skip(Team + Bench).ToList())
                while (Gold > 3000 && ImproveOnce(hero.Id, false)) { }
    }

    private void Change(string what, Action act)
    {
        Spend(SecondsOfTap);
        First($"first {what}");
        // Book wants a result, so an action without one returns a 0 that nobody reads.
        Book(what, () => { act(); return 0; });
    }

    /// <summary>
    /// Takes the first possible step in a fixed order and returns true, or false if there is none.
    /// Callers repeat it, and each call looks at the hero afresh. Steps for the best heroes alone
    /// are crafting, item levels and forging.
    /// </summary>
    private bool ImproveOnce(string hero, bool isBest)
    {
        var unit = Units.GetUnit(hero);
        if (Units.IsPendingEvolveOrAscent(hero))
        {
            Change("star", () => Units.AscentOrEvolveOrUnlockUnit(hero));
            return true;
        }
        if (Units.IsPendingPromotion(hero) && !unit.IsMaxRank())
        {
            Change("rank", () => Units.PromoteUnit(hero));
            return true;
        }
        if (isBest && Craft(unit.GetUnitProgressionChangeCosts())) return true;
        // Puts gold aside for a hero's next star once its shards are there.
        int reserve = isBest && unit.GetUnitProgressionChangeCosts() is { } costs
            && costs.Where(cost => cost.Category != ResourceCategory.Global).All(cost => P.resourceProgression.HasResourceAmount(cost.Category, cost.Id ?? "", cost.Amount))
            ? costs.Where(cost => cost.Category == ResourceCategory.Global).Sum(cost => cost.Amount) : 0;
        int slot = Units.GetUpgradesForUnit(hero).FindIndex(upgrade => !upgrade.Applied && Units.CanUpgradeBeApplied(hero, upgrade.Index) == OperationRequirements.Ready);
        // Upgrades may begin once half of the reserve is there, while abilities further down wait
        // for all of it. With a reserve of 2000, that is above 1000 and from 2000 gold.
        if (slot >= 0 && Gold > reserve * 0.5)
        {
            Change("upgrade", () => Units.ApplyUpgrade(hero, slot));
            return true;
        }
        if (!_habits.IsNew && Gold > reserve * 0.5 && CraftingPlan.ForHero(P, hero) is { } parts)
        {
            Change("upgrade", () => parts.CarryOut(P.UpgradeProgression));
            return true;
        }
        foreach (bool isPrimary in (bool[])[true, false])
        {
            if (Gold < reserve || Units.CanAbilityBeUpgraded(hero, isPrimary) != OperationRequirements.Ready) continue;
            Change("ability", () => Units.UpgradeAbility(hero, isPrimary));
            return true;
        }
        foreach (ItemSlot itemSlot in Enum.GetValues<ItemSlot>())
        {
            if (_content.Config.items.Count == 0 || !Units.HasBetterItemAvailable(hero, itemSlot)) continue;
            // Considers items that are free and can be worn now, by rarity first and then by
            // level.
            var best = Units.GetEquippableItemsOfUnitForSlot(hero, itemSlot).Where(item => item.Value == ItemEquipmentStatus.Unequipped_canBeEquipped && item.Key.ItemId is ItemInventoryId)
                .Select(item => item.Key).OrderByDescending(item => item.Rarity()).ThenByDescending(item => item.Level().GetValue()).FirstOrDefault();
            if (best == null || !Units.IsBetterThanEquippedItem(hero, best)) continue;
            Change("item", () => Units.EquipItem(hero, itemSlot, (ItemInventoryId)best.ItemId!));
            return true;
        }
        if (isBest)
            foreach (var item in Units.GetItemsOfUnit(hero))
            {
                if (P.itemProgression.CanUpgrade(item.ItemId) != OperationRequirements.Ready || Gold < reserve + 300) continue;
                Change("item level", () => P.itemProgression.UpgradeItem(item.ItemId));
                return true;
            }
        if (isBest && Gold > reserve + 1000 && unit.GetItems().Select(item => P.itemProgression.GetItem(item.ItemId)).FirstOrDefault(item => item?.CanAscend() == ItemAscensionStatus.OK) is { } finished)
        {
            Change("forging", () => Forge(finished));
            return true;
        }
        var xp = unit.GetXp();
        // A player who saves gives books to his best heroes alone.
        if (!xp.HasNextLevel || _habits.Saves && !isBest) return false;
        foreach (var book in P.consumablesProgression.GetAllXpBooks())
        {
            // A book may exceed the XP that is still useful by up to 30 percent: with 100 XP to
            // go, one of 130 is used and one of 150 is not.
            if (Gold < reserve + book.GetCost() || book.GetAmount() == 0 || book.GetXp() > xp.RemainingXpNeededToReachMaxXpLevelForCurrentUnitRarity * 1.3
                || unit.CanXpBookBeConsumed(book.Id) != OperationRequirements.Ready) continue;
            Change("book", () => Units.ConsumeXpBook(hero, book.Id));
            return true;
        }
        return false;
    }

    /// <summary>Improves an item and takes the first of the two results that the forge offers.</summary>
    private void Forge(IItemModel item)
    {
        P.itemProgression.AscendItem(item.ItemId!, choice =>
        {
            if (choice != null) P.itemProgression.ClaimAscendItem(choice.id, choice.itemConfigIdA, choice.unitId!);
        });
        // This runs inside Change, so whatever is settled here is still booked as forging.
        _player.Services.Settle();
    }

    /// <summary>Melts items that none of the best heroes would wear, for the dust that others need.</summary>
    private void Melt()
    {
        var heroes = Units.GetStrongestPlayerUnits(Team + Bench);
        // An item is kept if a single hero of team or bench could wear it now and would be better
        // off with it. Everything else in the inventory is melted in its full amount.
        var spare = P.itemProgression.GetAllInventoryItems().Where(item => !heroes.Exists(hero => Units.IsBetterThanEquippedItem(hero, item) && Units.CanItemBeEquipped(hero, item) == OperationRequirements.Ready))
            .Where(item => item.Amount > 0 && item.ItemId is ItemInventoryId).ToDictionary(item => (ItemInventoryId)item.ItemId!, item => item.Amount);
        if (spare.Count > 0) Change("melting", () => P.itemProgression.DestroyItemsForDust(spare, BurnItemUiSource.Inventory));
    }

    /// <summary>Crafts missing parts from parts of which there are too many.</summary>
    private bool Craft(List<ResourceAmount>? costs)
    {
        foreach (var cost in costs ?? [])
        {
            // Deals with orbs and ability tokens that are still short; other costs can't be met by
            // crafting here.
            if (!cost.Category.IsHeroAscensionOrb() && !cost.Category.IsAbilityToken() || P.resourceProgression.HasResourceAmount(cost.Category, cost.Id ?? "", cost.Amount)) continue;
            ResourceAmount one = new(cost.Category, cost.Id, 1);
            if (P.resourceProgression.CanCraft(one) is not SuccessCraftResourceResult) continue;
            // Makes one piece and returns, so that ImproveOnce starts again and checks the costs
            // anew.
            Change("craft", () => P.resourceProgression.Craft(one, false));
            return true;
        }
        return false;
    }

    // Shop

    private void Shop()
    {
        var shop = P.productsProgression;
        // A player who saves waits for 10 tokens and then spends them all; others spend each one
        // at once.
        if (!_habits.Saves || Have(ResourceType.summoningToken) >= 10) while (Have(ResourceType.summoningToken) > 0) Summon();
        if (_habits.Saves || _habits.IsNew) return;
        // Improve has just changed the heroes, so the needs are worked out again before anything
        // is bought by them.
        FindNeeds();
        foreach (var product in shop.GetPurchasableProducts().GetProducts().OfType<MerchantShopProduct>().ToList())
        {
            // What is free is taken without asking whether it is wanted.
            if (product.costAmount > 0 && !IsWanted(product.reward)) continue;
            // Prices must be small beside the purse: something for 500 gold is bought with more
            // than 2000, something for 50 gems with more than 150.
            while (!product.IsSold && (product.costAmount == 0 || product.costType == ResourceType.gold && Gold > product.costAmount * 4 || product.costType == ResourceType.gems && Gems > product.costAmount * 3
                || product.costType == ResourceType.elderShopCurrency && Have(product.costType) >= product.costAmount))
            {
                Spend(SecondsOfTap);
                // No result means that the purchase failed. Without the break the loop would try
                // the same again.
                if (Book($"merchant {product.reward?.Id ?? product.chestId.ToString()} for {product.costType}", () => shop.PurchaseMerchantProduct(product.productId, product.merchantId!, out _)) == null) break;
                product.purchasesLeft--;
            }
        }
        // Gold that the heroes can't use buys what they lack.
        while (Gold > 8000 && Buy(_needs.Keys.Any(need => need.StartsWith("abilityToken", StringComparison.Ordinal)) && _random.Next(2) == 0 ? "buyTraining" : "buyRise")) { }
        // At most one of these three uses of gems happens in each call. Gold comes first if the
        // team is held up by it.
        if (IsShortOfGold() && shop.CanPurchaseProduct(new QuillmarkProductId("gold1")) && Gems >= 40) Buy("gold1");
        else if (Gems >= 190 && _random.Next(2) == 0 && shop.CanPurchaseProduct(new QuillmarkProductId("buyHero"))) Buy("buyHero");
        else if (Gems >= 190 && P.FeatureUnlocker.CanDownloadDLC()) Summon();

        bool Buy(string product)
        {
            // Returning false also ends the loop above that spends spare gold.
            if (shop.GetProductType(new(product)) == null || !shop.CanPurchaseProduct(new QuillmarkProductId(product))) return false;
            Spend(SecondsOfTap);
            First("first purchase");
            Book($"shop {product}", () => { shop.PurchaseProduct(new(product), _concern, null); return 0; });
            return true;
        }
    }

    /// <summary>Whether a reward is worth buying. Everybody can use chests and summons; anything else must be what the heroes lack.</summary>
    private bool IsWanted(Reward? reward) => reward == null || reward.Type switch
    {
        RewardType.XpBook => P.consumablesProgression.GetAllXpBooks().Sum(book => book.GetAmount() * book.GetXp()) < 300,
        RewardType.Resource when reward.ResourceCategory == ResourceCategory.Global => reward.Id != ResourceType.raidTicket.ToConfigString() || Have(ResourceType.raidTicket) < 5,
        RewardType.Resource => _needs.ContainsKey($"{reward.ResourceCategory!.Value.ToConfigString()}_{reward.Id}"),
        _ => true,
    };

    /// <summary>
    /// Callers check tokens or gems beforehand, because the time and the count are booked whatever
    /// the portal does.
    /// </summary>
    private void Summon()
    {
        Spend(SecondsOfTap * 2);
        Summons++;
        First("first summon");
        Book("summon", () => { P.productsProgression.SummonFromPortalIfAffordable("summoningPortal1", null, false, _ => { }); return 0; });
    }

    /// <summary>
    /// True if one of the team lacks resources for an upgrade, or has everything for the next star
    /// but the global part and has no star waiting to be taken.
    /// </summary>
    private bool IsShortOfGold() => Units.GetStrongestPlayerUnits(Team)
        .Exists(hero => Units.GetUpgradesForUnit(hero).Exists(upgrade => !upgrade.Applied && Units.CanUpgradeBeApplied(hero, upgrade.Index) == OperationRequirements.MissingResources)
        || Units.GetUnit(hero).GetUnitProgressionChangeCosts() is { } costs
            && costs.All(cost => cost.Category == ResourceCategory.Global || P.resourceProgression.HasResourceAmount(cost.Category, cost.Id ?? "", cost.Amount)) && !Units.IsPendingEvolveOrAscent(hero));
}

/// <summary>
/// The state at the end of a day. WonToday, StarsToday and Steps are what that day added; Live
/// fills all values by position.
/// </summary>
public sealed record DayReport(
    int Day, int Won, int WonToday, int CampaignStars, int StarsToday, int Heroes, double BestFive, int Power, int PowerLevel, int Level, int Stars, int Rank, int Steps, int Gold, int Gems, int Tickets, int Tokens,
    SortedDictionary<string, double> Holdings);
