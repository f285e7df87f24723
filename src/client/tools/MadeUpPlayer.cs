using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Plays for a player without any screens: it wins battles, claims rewards and improves heroes. For galleries and tests that need an experienced player.</summary>
public static class MadeUpPlayer
{
    private const int UpgradesOfRank = 6;

    /// <summary>Wins the first battles of all campaigns, each with the strongest heroes.</summary>
    public static void WinBattles(LocalPlayer player, int count)
    {
        for (var number = 1; number <= count; number++) Win(player, number);
    }

    /// <summary>Wins one battle, by its number.</summary>
    public static void Win(LocalPlayer player, int number)
    {
        var strongest = player.Progression.UnitProgression.GetUnlockedUnits().OrderByDescending(hero => hero.GetPower()).Take(5);
        player.EndBattle(number, 3, hasLightningVictory: true, strongest.ToDictionary(hero => hero.Id, _ => 120), Placeholder.Of<IBattleStatisticQuery>());
        GoOn(player);
    }

    /// <summary>Claims all rewards and improves the heroes.</summary>
    public static void GoOn(LocalPlayer player)
    {
        Claim(player.Progression);
        ImproveHeroes(player);
    }

    /// <summary>Unlocks new heroes and claims power levels and campaigns, so that no celebration waits.</summary>
    public static void Claim(UserProgression progression)
    {
        progression.UnitProgression.UnlockAllPendingUnits();
        while (progression.playerProgression.HasUnclaimedPowerLevelUp())
        {
            progression.playerProgression.ClaimPowerLevelUp();
            progression.UnitProgression.UnlockAllPendingUnits();
        }
        foreach (var earned in progression.campaignProgressions.IterateOverAllCampaigns())
            if (earned.HasPendingUnlock()) earned.UnlockCampaign();
    }

    /// <summary>Starts a live event of the content for the player, with all that belongs to it.</summary>
    /// <param name="name">The name of the event's file in "server/events".</param>
    /// <param name="daysAgo">The number of days since its start; below 0 for an event that is only announced.</param>
    public static LiveEventProgressionData BeginLiveEvent(LocalPlayer player, string name, double daysAgo = 1)
    {
        AskForLiveEvent(player, name, daysAgo);
        // The answer comes from another thread, which can take many seconds on a busy machine.
        for (var patience = 1500; patience > 0; patience--)
        {
            player.Progression.LiveEventsProgression.FetchAllLiveEvents();
            player.Services.Settle();
            if (player.Data.liveEvents.liveEvents.Find(it => IsNamed(it.liveEventId, name)) is { } begun) return begun;
            Thread.Sleep(20);
        }
        throw new ArgumentException($"there is no event '{name}'");
    }

    /// <summary>Gives the player enough points for all rewards of a track, and claims them.</summary>
    public static void ClaimAll(UserProgression player, LiveEventComponentUuid track)
    {
        var rewards = player.TieredProgressRewardsProgression;
        rewards.CheatSetProgress(track, rewards.GetModels(track).Sum(it => it?.GetNeededProgress() ?? 0));
        // Some tracks offer their rewards one after the other.
        for (var i = 0; i < rewards.GetModels(track).Count; i++)
            foreach (var reward in rewards.GetClaimableRewards(track)) rewards.Claim(track, reward, null);
    }

    /// <summary>Starts a live event as <see cref="BeginLiveEvent"/> does, but the client only gets it when it next asks for its events.</summary>
    public static void AskForLiveEvent(LocalPlayer player, string name, double daysAgo)
    {
        foreach (var other in player.Data.liveEvents.liveEvents.Where(it => IsNamed(it.liveEventId, name)).ToList()) player.Progression.LiveEventsProgression.RemoveLiveEvent(other);
        var backend = player.Services.localBackend!;
        foreach (var other in player.Data.liveEvents.liveEvents.Where(it => it.liveEventId.GetStringValue()!.Split('_')[0] is var kind && kind != name && backend.AreOfOneKind(kind, name)).ToList())
        {
            backend.EndLiveEvent(other.liveEventId);
            player.Progression.LiveEventsProgression.RemoveLiveEvent(other);
        }
        // An event whose offers were completed before would count as finished.
        player.Data.liveEvents._completedOffers.RemoveAll(it => IsNamed(it, name));
        backend.BeginLiveEvent(name, player.Progression.TimeSource.GetServerTimeUtcAsDateTime().AddDays(-daysAgo));
    }

    private static bool IsNamed(LiveEventId id, string name) => id.GetStringValue()!.StartsWith($"{name}_", StringComparison.Ordinal);

    /// <summary>Makes the player a member of a guild who has received its chat.</summary>
    /// <param name="id">The id of a guild in "server/guilds.json" that takes everybody. Its configuration must open guilds to the player.</param>
    public static GuildState JoinGuild(LocalPlayer player, string id = "lanternmarch", GuildMemberRole role = GuildMemberRole.Member)
    {
        player.Progression.FeatureUnlocker.ForceDownloadDLC();
        Error? refused = null;
        player.Progression.guildProgression.JoinGuild(id, error => refused = error);
        player.Services.Settle();
        // The guild's chat connects after the answer.
        for (var i = 0; i < 3; i++) player.Services.Update();
        if (role != GuildMemberRole.Member)
        {
            player.Services.localBackend!.SetGuildRole(role);
            var state = player.Progression.guildProgression.GetCurrentGuildState();
            state?.SetGuildMemberRole(state.Me()?.UserId, role);
        }
        return refused == null && player.Progression.guildProgression.GetCurrentGuildState() is { } guild ? guild : throw new ArgumentException($"nobody can join '{id}': {refused}");
    }

    /// <summary>Raises heroes above the limit of their level, and uses upgrades where they fit, first for the heroes with the fewest.</summary>
    private static void ImproveHeroes(LocalPlayer player)
    {
        var units = player.Progression.UnitProgression;
        var heroes = player.Data.units.GetUnits().ToList();
        foreach (var hero in heroes.Where(hero => units.GetXpForUnit(hero.unitId).HasReachedMaxLevel && hero.progressionIndex < units.GetMaxProgressionLevel(hero.unitId))) hero.Evolve();
        while (heroes.OrderBy(hero => hero.rank * UpgradesOfRank + hero.upgrades.Count).Any(ImproveOnce)) { }

        bool ImproveOnce(IUnitProgressData hero)
        {
            if (units.IsPendingEvolveOrAscent(hero.unitId))
            {
                units.AscentOrEvolveOrUnlockUnit(hero.unitId);
                return true;
            }
            if (units.IsPendingPromotion(hero.unitId))
            {
                units.PromoteUnit(hero.unitId);
                hero.UpgradePrimaryAbility();
                hero.UpgradeSecondaryAbility();
                return true;
            }
            var slot = units.GetUpgradesForUnit(hero.unitId).FindIndex(upgrade => !upgrade.Applied && units.CanUpgradeBeApplied(hero.unitId, upgrade.Index) == OperationRequirements.Ready);
            if (slot >= 0) units.ApplyUpgrade(hero.unitId, slot);
            else if (CraftingPlan.ForHero(player.Progression, hero.unitId) is { } parts) parts.CarryOut(player.Progression.UpgradeProgression);
            else return false;
            return true;
        }
    }
}
