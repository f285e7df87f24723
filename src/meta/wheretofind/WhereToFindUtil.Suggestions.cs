/*
 * Picks a campaign battle or a hero that helps with a quest and adds at most one place per call.
 * The battle searches differ in the campaigns they take, the direction they walk and the test for
 * a battle. Campaign lists run from early to late, so searches for the latest battle reverse them
 * and those for the easiest do not. A search ends at its first hit and returns true, which lets
 * callers chain a fallback with ||. Some lists come from a pool and must be released once the
 * search has finished with them.
 */
using KalnBattle;
using KalnCore;
using static KalnMeta.WhereToFindDataSource_Campaigns;

namespace KalnMeta;

// Finds battles and heroes that help with a quest.
public sealed partial class WhereToFindUtil
{
    /// <summary>
    /// A battle with this many stars counts as solved, and the boss search asks for exactly this
    /// number.
    /// </summary>
    private const int AllStars = 3;
    /// <summary>
    /// Finds the mirror that takes second place in the campaign order and that has a search of its
    /// own.
    /// </summary>
    internal const string FirstMirrorCampaign = "mirror1";

    // Campaigns in the order in which they are played

    private IEnumerable<ICampaignProgression> GetCampaigns(CampaignType type) => player.campaignProgressions.GetCampaigns(type)?.Values ?? [];

    /// <summary>
    /// For a first campaign A with mirror a, standard campaigns A, B and C and a further mirror b,
    /// the order is A, a, B, C, b. Locked campaigns are still included, so callers have to filter
    /// them.
    /// </summary>
    private List<ICampaignProgression> GetCampaignProgressionsInOrderOf_C1_C1Mirror_OtherCampaigns_Mirrors()
    {
        ICampaignProgression first = player.campaignProgressions.GetFunnelCampaign();
        ICampaignProgression? mirror = player.campaignProgressions.GetCampaign(CampaignType.Mirror, FirstMirrorCampaign);
        List<ICampaignProgression> campaigns = [first];
        if (mirror != null) campaigns.Add(mirror);
        // The first campaign is itself among the standard ones and would otherwise appear twice.
        campaigns.AddRange(GetCampaigns(CampaignType.Standard).Where(campaign => campaign.CampaignId != first.CampaignId));
        // Further mirrors join only if the first mirror exists, and completed ones are left out
        // here. The first mirror stays in even when completed.
        if (mirror != null) campaigns.AddRange(GetCampaigns(CampaignType.Mirror).Where(campaign => campaign != mirror && !campaign.HasCompletedCampaign()));
        return campaigns;
    }

    /// <summary>
    /// Elite campaigns go last and therefore come first in a reversed search. They are added
    /// without a filter, completed and locked ones included.
    /// </summary>
    private List<ICampaignProgression> GetCampaignProgressionsInOrderOf_C1_C1Mirror_OtherCampaigns_Mirrors_Elites_MirrorElites() =>
        [.. GetCampaignProgressionsInOrderOf_C1_C1Mirror_OtherCampaigns_Mirrors(), .. GetCampaigns(CampaignType.Elite), .. GetCampaigns(CampaignType.EliteMirror)];

    /// <summary>
    /// Keeps completed campaigns, unlike the next method. Both are lazy and preserve the order, so
    /// the lock is tested only for campaigns that a search gets to.
    /// </summary>
    private static IEnumerable<ICampaignProgression> IterateOverUnlockedCampaigns(IEnumerable<ICampaignProgression> campaignProgressions) =>
        campaignProgressions.Where(campaign => !campaign.IsLocked());

    private static IEnumerable<ICampaignProgression> IterateOverUnlockedAndUnfinishedCampaigns(IEnumerable<ICampaignProgression> campaignProgressions) =>
        campaignProgressions.Where(campaign => !campaign.IsLocked() && !campaign.HasCompletedCampaign());

    /// <summary>
    /// The searches below use the result as the index of a battle or as the end of a loop, which is
    /// why both caps are requested.
    /// </summary>
    private static int GetLastReached(ICampaignProgression campaign) => campaign.GetLastLocationIndexReached(capToMaxLocationIndex: true, capToLockedLevelsForPlayers: true);

    /// <summary>The battles that the player has reached, the latest first.</summary>
    private static IEnumerable<int> GetReachedBattles(ICampaignProgression campaign)
    {
        // Ends at the number of tutorial levels, so the tutorial battles at the start are left
        // out. With 10 reached and 3 tutorial levels it yields 10 down to 3; if the player is
        // still in the tutorial, it yields nothing.
        for (int i = GetLastReached(campaign); i >= campaign.AMOUNT_OF_TUTORIAL_LEVELS; i--) yield return i;
    }

    private static bool IsSolved(ICampaignProgression campaign, int index) => campaign.GetStarsOfLocation(index) >= AllStars;

    /// <summary>
    /// Returns true in every case, so that a search can add and report its hit in one statement.
    /// The chance goes to Add, while the location itself carries 0. Since the battle is marked as
    /// reached, callers must pass an index that the player has got to.
    /// </summary>
    private static bool AddBattle(List<WhereToFindData> result, ICampaignProgression campaign, int index, WhereToFindDataSource_Campaigns source, double probability = Certain)
    {
        Add(result, new WhereToFind_CampaignBattleLocation_Data(CreateLocation(campaign, index, isReached: true, probability: 0), source), probability);
        return true;
    }

    // Battles of the given campaigns

    private static bool AddLatestUnsolvedCampaignBattle(List<WhereToFindData> result, List<ICampaignProgression> campaigns)
    {
        // Enumerable.Reverse is called by name because the Reverse method of List would turn the
        // caller's list around in place and return nothing. The walk goes from the last campaign
        // to the first and from the latest battle down, so an unsolved battle in a later campaign
        // wins.
        foreach (ICampaignProgression campaign in IterateOverUnlockedAndUnfinishedCampaigns(Enumerable.Reverse(campaigns)))
        {
            foreach (int index in GetReachedBattles(campaign))
            {
                if (!IsSolved(campaign, index)) return AddBattle(result, campaign, index, LatestUnsolvedBattleOrLatestBattle);
            }
        }
        return false;
    }

    /// <summary>Leaves out the last battle that the player has reached, since it is not easy.</summary>
    private static bool AddEasiestUnsolvedCampaignBattle(List<WhereToFindData> result, List<ICampaignProgression> campaigns)
    {
        foreach (ICampaignProgression campaign in IterateOverUnlockedAndUnfinishedCampaigns(campaigns))
        {
            int last = GetLastReached(campaign);
            // The bound excludes the last reached battle. With 2 tutorial levels and 6 as the last
            // index, battles 2 to 5 are tested; if all of them are solved, the next campaign is
            // tried.
            for (int i = campaign.AMOUNT_OF_TUTORIAL_LEVELS; i < last; i++)
            {
                if (!IsSolved(campaign, i)) return AddBattle(result, campaign, i, EasiestUnsolvedBattleOrLatestBattle);
            }
        }
        return false;
    }

    /// <summary>
    /// Serves as the fallback and ignores stars, so the battle may be solved already. Math.Min
    /// keeps the index on an existing location. The result is false if every given campaign is
    /// locked or completed.
    /// </summary>
    private static bool AddLatestCampaignBattle(List<WhereToFindData> result, List<ICampaignProgression> campaigns) =>
        IterateOverUnlockedAndUnfinishedCampaigns(Enumerable.Reverse(campaigns)).FirstOrDefault() is { } campaign
        && AddBattle(result, campaign, Math.Min(GetLastReached(campaign), campaign.GetNumberOfLocations() - 1), LatestUnsolvedBattleOrLatestBattle);

    public void AddLatestUnsolvedOrLatestCampaignBattle(List<WhereToFindData> result, CampaignType campaignType)
    {
        List<ICampaignProgression> campaigns = GetCampaignsOfType(campaignType);
        // The second search runs only if the first adds nothing, which keeps the result to one
        // battle. If all campaigns of the type are locked or completed, both fail and the list
        // stays as it was.
        _ = AddLatestUnsolvedCampaignBattle(result, campaigns) || AddLatestCampaignBattle(result, campaigns);
    }

    public void AddEasiestUnsolvedCampaignBattleOrLatestBattle(List<WhereToFindData> result, CampaignType campaignType)
    {
        List<ICampaignProgression> campaigns = GetCampaignsOfType(campaignType);
        // The two searches walk in opposite directions: the first starts with the earliest
        // campaign, but the fallback takes the latest unfinished one.
        _ = AddEasiestUnsolvedCampaignBattle(result, campaigns) || AddLatestCampaignBattle(result, campaigns);
    }

    /// <summary>
    /// Keeps the order of IterateOverAllCampaigns, which the searches then read as early to late.
    /// </summary>
    private List<ICampaignProgression> GetCampaignsOfType(CampaignType type) =>
        [.. player.campaignProgressions.IterateOverAllCampaigns().Where(campaign => campaign.CampaignType == type)];

    // Battles with certain heroes or enemies

    public bool AddLatestUnsolvedCampaignBattleWithDeployableFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait) =>
        Search(result, AddLatestUnsolvedCampaignBattle, FindCampaignsAllowingDeployment(player.UnitProgression.GetIdsOfFactionsByFactionTrait(factionTrait)));

    /// <summary>
    /// Returns nothing, unlike the search for the latest battle above, so a caller can notice a
    /// miss only by the length of the list.
    /// </summary>
    public void AddEasiestUnsolvedCampaignBattleWithDeployableFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait) =>
        Search(result, AddEasiestUnsolvedCampaignBattle, FindCampaignsAllowingDeployment(player.UnitProgression.GetIdsOfFactionsByFactionTrait(factionTrait)));

    /// <summary>
    /// The trait is translated into a grand alliance and then into its factions, so the enemies may
    /// belong to any faction of that alliance.
    /// </summary>
    public bool AddEasiestUnsolvedCampaignBattleWithEnemiesOfFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait) =>
        Search(result, AddEasiestUnsolvedCampaignBattle, FindCampaignsWithEnemiesOfFactionTrait(factionTrait));

    public bool AddLatestUnsolvedCampaignBattleWithEnemiesOfFactionTrait(List<WhereToFindData> result, UnitTrait factionTrait) =>
        Search(result, AddLatestUnsolvedCampaignBattle, FindCampaignsWithEnemiesOfFactionTrait(factionTrait));

    /// <summary>
    /// Wraps the single faction in a list, as the lookup takes several and accepts a campaign that
    /// allows any of them.
    /// </summary>
    public bool AddLatestUnsolvedCampaignBattleWithDeployableFaction(List<WhereToFindData> result, string factionId) =>
        Search(result, AddLatestUnsolvedCampaignBattle, FindCampaignsAllowingDeployment([factionId]));

    public bool AddEasiestUnsolvedCampaignBattleWithDeployableFaction(List<WhereToFindData> result, string factionId) =>
        Search(result, AddEasiestUnsolvedCampaignBattle, FindCampaignsAllowingDeployment([factionId]));

    public bool AddEasiestUnsolvedCampaignBattleWithEnemiesOfFaction(List<WhereToFindData> result, string factionId) =>
        Search(result, AddEasiestUnsolvedCampaignBattle, player.campaignProgressions.GetCampaignsWithEnemiesOfAnyFaction([factionId]));

    public bool AddLatestUnsolvedCampaignBattleWithEnemiesOfFaction(List<WhereToFindData> result, string factionId) =>
        Search(result, AddLatestUnsolvedCampaignBattle, player.campaignProgressions.GetCampaignsWithEnemiesOfAnyFaction([factionId]));

    /// <summary>
    /// Searches nothing but the first mirror. The result is false if the mirror is missing, locked,
    /// completed or without an unsolved battle, and the caller can then offer something else. The
    /// list of one campaign is no pooled list, so Search is not used.
    /// </summary>
    public bool AddLatestUnsolvedCampaign1MirrorBattleOrPvp(List<WhereToFindData> result) =>
        player.campaignProgressions.GetCampaign(CampaignType.Mirror, FirstMirrorCampaign) is { } mirror && AddLatestUnsolvedCampaignBattle(result, [mirror]);

    /// <summary>
    /// Takes over the campaign list and releases it to the pool, so the caller must not use it
    /// afterwards and should pass only lists that belong there. The search has to be finished when
    /// it returns; one that kept a lazy query on the list would read it after its release.
    /// </summary>
    private static bool Search(List<WhereToFindData> result, Func<List<WhereToFindData>, List<ICampaignProgression>, bool> search, List<ICampaignProgression> pooledCampaigns)
    {
        bool isFound = search(result, pooledCampaigns);
        ListPool<ICampaignProgression>.Release(pooledCampaigns);
        return isFound;
    }

    private List<ICampaignProgression> FindCampaignsAllowingDeployment(IEnumerable<string> factionIds) =>
        player.campaignProgressions.GetCampaignsAllowingDeploymentOfAnyFaction([.. factionIds]);

    /// <summary>
    /// A trait without a grand alliance yields an empty list, with which the search simply fails.
    /// It is taken from the pool because Search releases whatever it is given.
    /// </summary>
    private List<ICampaignProgression> FindCampaignsWithEnemiesOfFactionTrait(UnitTrait factionTrait) => GrandAlliance.GetGrandAllianceId(factionTrait) is { } alliance
        ? player.campaignProgressions.GetCampaignsWithEnemiesOfAnyFaction([.. player.UnitProgression.GetFactionsFromGrandAlliance(alliance)])
        : ListPool<ICampaignProgression>.Get();

    // Battles of all campaigns

    public void AddLatestUnsolvedOrLatestCampaignBattle(List<WhereToFindData> result)
    {
        List<ICampaignProgression> campaigns = GetCampaignProgressionsInOrderOf_C1_C1Mirror_OtherCampaigns_Mirrors_Elites_MirrorElites();
        // Falls back to the first campaign when all are locked or completed. Index 0 exists in any
        // case, since the order begins with the funnel campaign.
        ICampaignProgression campaign = IterateOverUnlockedAndUnfinishedCampaigns(Enumerable.Reverse(campaigns)).FirstOrDefault() ?? campaigns[0];
        // Stars are not looked at: the last reached battle of the chosen campaign is added even if
        // it is solved.
        AddBattle(result, campaign, GetLastReached(campaign), LatestUnsolvedBattleOrLatestBattle);
    }

    public void AddEasiestUnsolvedCampaignBattleOrLatestBattle(List<WhereToFindData> result)
    {
        // Stops at the first locked standard campaign, so an unlocked one behind it is not
        // considered.
        List<ICampaignProgression> unlocked = [.. GetCampaigns(CampaignType.Standard).TakeWhile(campaign => !campaign.IsLocked())];
        // Prefers the earliest unfinished campaign and otherwise takes the last unlocked one. With
        // no unlocked campaign at all, nothing is added.
        if ((unlocked.Find(campaign => !campaign.HasCompletedCampaign()) ?? unlocked.LastOrDefault()) is not { } campaign) return;
        // Reverse makes the order ascending, so the earliest unsolved battle wins. With 3, 3, 2
        // and 0 stars at indices 0 to 3 and no tutorial, the result is 2. If everything is solved,
        // the last reached battle stands in. That battle can also be chosen for being unsolved,
        // unlike in the search with given campaigns.
        int index = GetReachedBattles(campaign).Reverse().Where(index => !IsSolved(campaign, index)).DefaultIfEmpty(GetLastReached(campaign)).First();
        AddBattle(result, campaign, index, EasiestUnsolvedBattleOrLatestBattle);
    }

    public void AddNextUnsolvedCampaignBattle(List<WhereToFindData> result, CampaignType campaignType, string campaignId, int lastLevelToAdd)
    {
        // The var pattern always matches and just names the index for the comparison. The limit is
        // inclusive: with a limit of 5, a player at 5 gets the battle and a player at 6 gets none.
        if (player.campaignProgressions.GetCampaign(campaignType, campaignId) is { } campaign && campaign.GetLastLocationIndexReached() is var index && index <= lastLevelToAdd)
        {
            AddBattle(result, campaign, index, LatestUnsolvedBattleOrLatestBattle);
        }
    }

    /// <summary>
    /// Leads from the elite mirrors back to the first campaign. Completed campaigns stay in, apart
    /// from the mirrors that the order has already dropped.
    /// </summary>
    private IEnumerable<ICampaignProgression> GetUnlockedCampaignsLatestFirst() =>
        IterateOverUnlockedCampaigns(Enumerable.Reverse(GetCampaignProgressionsInOrderOf_C1_C1Mirror_OtherCampaigns_Mirrors_Elites_MirrorElites()));

    public void AddLatestThreeMedalBossBattleWithAttemptsLeft(List<WhereToFindData> result)
    {
        foreach (ICampaignProgression campaign in GetUnlockedCampaignsLatestFirst())
        {
            List<int> bosses = campaign.GetAllBossLocationIndices();
            // Takes the highest boss index with all stars. An index is never negative, so -1 can
            // mark a campaign without such a boss, and the loop moves on to the next.
            int index = bosses.OrderDescending().Where(boss => campaign.GetStarsOfLocation(boss) == AllStars).DefaultIfEmpty(-1).First();
            // Safe to hand back only at this point, because First has already run the query on the
            // list.
            ListPool<int>.Release(bosses);
            if (index < 0) continue;
            AddBattle(result, campaign, index, LatestThreeMedalBossBattleWithAttemptsLeft);
            return;
        }
    }

    public void AddLatestThreeMedalBattleWithANeededUpgradeWithAttemptsLeft(List<WhereToFindData> result)
    {
        foreach (ICampaignProgression campaign in GetUnlockedCampaignsLatestFirst())
        {
            foreach (int index in GetReachedBattles(campaign))
            {
                PossibleReward possible = campaign.GetChanceRewardForLocation(index);
                // The battle is passed over unless its chance reward has an id, is an upgrade and
                // is still needed at least once. The need is worked out last, so it is calculated
                // for upgrades alone.
                if (possible.Reward is not { Id: { } upgrade } reward || !reward.IsUpgrade() || player.ImprovementCalculator.GetForUpgrade(upgrade).amount < 1) continue;
                // Passes on the real drop chance, whereas the other searches here use the default
                // for a certain result.
                AddBattle(result, campaign, index, LatestThreeMedalBattleWithANeededUpgradeWithAttemptsLeft, possible.Probability);
                return;
            }
        }
    }

    // Battles with an enemy that matches the quest's filter

    public void AddLatestUnsolvedOrPlayableCampaignBattleMatchingFilter(List<WhereToFindData> result, IUnitFilter enemyFilter) =>
        _ = AddLatestUnsolvedCampaignBattleMatchingFilter(result, enemyFilter)
            || AddBattleWithEnemy(result, GetUnlockedCampaignsLatestFirst(), latestFirst: true, onlyUnsolved: false, enemyFilter);

    /// <summary>
    /// The second attempt accepts solved battles but still skips completed campaigns. The
    /// counterpart for the latest battle searches those as well in its second attempt.
    /// </summary>
    public void AddEasiestUnsolvedOrPlayableCampaignBattleMatchingFilter(List<WhereToFindData> result, IUnitFilter enemyFilter) =>
        _ = AddEasiestUnsolvedCampaignBattleMatchingFilter(result, enemyFilter) || AddEasiestWithEnemy(result, onlyUnsolved: false, enemyFilter);

    /// <summary>
    /// Filters the reversed order once more, because it still contains completed campaigns.
    /// </summary>
    public bool AddLatestUnsolvedCampaignBattleMatchingFilter(List<WhereToFindData> result, IUnitFilter enemyFilter) =>
        AddBattleWithEnemy(result, IterateOverUnlockedAndUnfinishedCampaigns(GetUnlockedCampaignsLatestFirst()), latestFirst: true, onlyUnsolved: true, enemyFilter);

    public bool AddEasiestUnsolvedCampaignBattleMatchingFilter(List<WhereToFindData> result, IUnitFilter enemyFilter) =>
        AddEasiestWithEnemy(result, onlyUnsolved: true, enemyFilter);

    private bool AddEasiestWithEnemy(List<WhereToFindData> result, bool onlyUnsolved, IUnitFilter enemyFilter) => AddBattleWithEnemy(
        result, IterateOverUnlockedAndUnfinishedCampaigns(GetCampaignProgressionsInOrderOf_C1_C1Mirror_OtherCampaigns_Mirrors_Elites_MirrorElites()),
        latestFirst: false, onlyUnsolved, enemyFilter);

    /// <summary>
    /// Walks through the campaigns in the given order; latestFirst affects only the battles within
    /// a campaign, so the caller must supply campaigns that run in the same direction. Adds the
    /// first battle with a matching enemy, or returns false.
    /// </summary>
    private bool AddBattleWithEnemy(List<WhereToFindData> result, IEnumerable<ICampaignProgression> campaigns, bool latestFirst, bool onlyUnsolved, IUnitFilter enemyFilter)
    {
        // Remembers enemies that failed the filter, across battles and campaigns, so that each is
        // tested once. This holds because filter and player stay the same during the search.
        HashSet<string> others = [];
        foreach (ICampaignProgression campaign in campaigns)
        {
            foreach (int index in latestFirst ? GetReachedBattles(campaign) : GetReachedBattles(campaign).Reverse())
            {
                // The && binds more tightly than the ||, so a battle without data is skipped in
                // both modes, while solved ones are skipped only on request.
                if (onlyUnsolved && IsSolved(campaign, index) || campaign.GetCampaignBattle(index) is not { } battle) continue;
                // GetAllEnemies leaves out the boss, who is an enemy as well.
                foreach (string enemy in battle.GetBoss() is { Team: not TeamId.Team1_Default } boss ? battle.GetAllEnemies(TeamId.Team1_Default).Prepend(boss.Unit) : battle.GetAllEnemies(TeamId.Team1_Default))
                {
                    if (others.Contains(enemy)) continue;
                    // Ends all three loops at once, as one battle is enough.
                    if (enemyFilter.IsAMatch(enemy, player.UnitProgression, logger)) return AddBattle(result, campaign, index, LatestUnsolvedBattleOrLatestBattle);
                    others.Add(enemy);
                }
            }
        }
        return false;
    }

    // Heroes

    public void AddHeroForUpgrade(List<WhereToFindData> result, QuestTask task)
    {
        // A hero named by the hint is taken without checking whether an upgrade is available. A
        // missing hint and a null or empty id both lead to the strongest hero instead.
        if (task.WhereToFindHint?.heroId is { Length: > 0 } hero) Add(result, new WhereToFind_HeroDetailScreenOfSpecificHero_Data(hero));
        else AddStrongestHeroWithAvailableUpgrade(result);
    }

    /// <summary>
    /// Differs from the method for abilities only in the function that rates a hero; the choice
    /// itself is made in AddStrongestHero.
    /// </summary>
    public void AddStrongestHeroWithAvailableUpgrade(List<WhereToFindData> result) =>
        AddStrongestHero(result, player.ImprovementCalculator.GetForAllUnitUpgrades);
    public void AddStrongestHeroWithAvailableAbilityUpgrade(List<WhereToFindData> result) =>
        AddStrongestHero(result, player.ImprovementCalculator.GetForAllUnitAbilities);

    /// <summary>Adds the strongest hero whom the player can improve now or, if there is none, the strongest one whose improvement the player cannot pay yet.</summary>
    private void AddStrongestHero(List<WhereToFindData> result, Func<string, ImprovementState> getState)
    {
        List<IUnitModel> units = player.UnitProgression.GetUnlockedUnitsAndMachines();
        // The sort by level comes second and is stable, so it outranks power, and heroes on the
        // same level stay ordered by power. Of two heroes on one level with 900 and 500 power, the
        // one with 900 is chosen. Heroes with nothing to improve are filtered out, and if none is
        // left, the default tuple has a null id.
        string? hero = units.OrderByDescending(unit => unit.GetPower()).Select(unit => (unit.Id, State: getState(unit.Id)))
            .Where(unit => unit.State is { Level: ImprovementLevel.Green or ImprovementLevel.Yellow, amount: > 0 })
            .OrderByDescending(unit => unit.State.Level).FirstOrDefault().Id;
        // The query has been run by FirstOrDefault, so nothing reads the units any more when they
        // go back to the pool.
        ListPool<IUnitModel>.Release(units);
        if (hero != null) Add(result, new WhereToFind_HeroDetailScreenOfSpecificHero_Data(hero));
    }
}
