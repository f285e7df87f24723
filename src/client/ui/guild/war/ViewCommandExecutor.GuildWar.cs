/*
 * Opens the guild war menus and first decides whether there is anything to show. The wipe-out and
 * reward methods work as chains: when a popup or its loot is done, the same method is called
 * again, until nothing is left and postAction runs. Such a chain ends because each round changes
 * the state it asks about, by marking a wipe-out as seen or by claiming a reward. That change
 * therefore has to happen before the next call.
 */
using KalnMeta;

namespace KalnClient;

// Guild wars
public sealed partial class ViewCommandExecutor
{
    public void ShowGuildWarsFrontline(FrontLineAffiliation side) => menus.guildWarsWarView.Get()!.Show(side);
    public void ShowGuildWarsBattlefieldSelectionPopup(Action onBattlefieldChanged) => menus.guildWarsBattlefieldSelectionPopup.Get()!.Show(onBattlefieldChanged);
    public void ShowGuildWarsWarStatusPopup(bool showActivityTab = false) => menus.guildWarsWarStatusPopup.Get()!.Show(showActivityTab);

    /// <summary>Invites the player once a season. What is missing for the war is told each time.</summary>
    public void ShowGuildWarsWelcomePopupIfNecessary()
    {
        var (player, seasons) = (menus.Player, menus.Player.GuildWarProgression);
        var needed = seasons.GetGuildWarEligibilityConfig();
        var (war, status) = player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState();
        List<GuildWarsWelcomePopup.Requirement> unmet = [];
        // A player without a guild counts as level 0.
        if ((player.guildProgression.GetCurrentGuildState()?.Level.GetValue() ?? 0) < needed.minGuildLevel) unmet.Add(GuildWarsWelcomePopup.Requirement.InAnEligibleGuild);
        if (player.playerProgression.GetPowerLevel().GetValue() < needed.minPowerLevel) unmet.Add(GuildWarsWelcomePopup.Requirement.MinimumPowerLevel);
        // Outside a war an eligible player has nothing to be told. Whoever lacks a level sees the
        // popup even then.
        if (status == GuildWarsStatus.None && unmet.Count == 0) return;
        // Has to be worked out before ZoneClaimed is added below, since the invitation is meant
        // for players who have no zone yet.
        var isWelcome = status == GuildWarsStatus.Preparation && unmet.Count == 0;
        if (war?.GetMyWarZone() == null) unmet.Add(GuildWarsWelcomePopup.Requirement.ZoneClaimed);
        // Reached with an empty list by an eligible player who already holds a zone, so there is
        // no invitation for them either.
        if (unmet.Count == 0) return;
        // The mark is kept per season, so a new season invites again. Without a current season
        // nothing is marked.
        if (isWelcome && seasons.GetCurrentSeason() is { } season)
        {
            if (player.FeatureUnlocker.Has(Seen.GuildWarWelcomePopup, [$"{season}"])) return;
            player.FeatureUnlocker.TryMark(Seen.GuildWarWelcomePopup, [$"{season}"]);
        }
        menus.guildWarsWelcomePopup.Get()!.Show(isWelcome ? [] : unmet, needed, status == GuildWarsStatus.Preparation ? war!.GetTimeLeft() : seasons.GetTimeTilNextWarStart());
    }

    public void ShowGuildWarWipeOutPopupIfNecessary(Action? postAction = null)
    {
        if (menus.Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State is IGuildWarPhaseProgression war
            && war.GetTeamData(FrontLineAffiliation.Friendly) is { } own && war.GetTeamData(FrontLineAffiliation.Enemy) is { } enemies)
            foreach (var team in (FrontLineAffiliation[])[FrontLineAffiliation.Friendly, FrontLineAffiliation.Enemy])
            {
                if (!war.HasUnseenTeamWipeout(team)) continue;
                // Marked before the popup opens, or the call after its hiding would find the same
                // wipe-out again.
                war.SetTeamWipeoutSeen(team);
                var popup = menus.guildWarsWipeOutPopup.Get()!;
                // The counts are crossed: how often the enemies were wiped out is what the
                // player's guild achieved.
                popup.Show(team, enemies.timesWiped, own.timesWiped);
                popup.SubscribeOneShotToFinishedHiding(_ => ShowGuildWarWipeOutPopupIfNecessary(postAction));
                return;
            }
        postAction?.Invoke();
    }

    /// <summary>Shows the results of all wars one after the other, the oldest first.</summary>
    public void ShowGuildWarsEndOfWarRewardPopup(Action postAction)
    {
        var seasons = menus.Player.GuildWarProgression;
        if (seasons.GetNextClaimableEndOfWarReward() is not { } reward) postAction?.Invoke();
        else menus.guildWarsEndOfWarRewardPopup.Get()!.Show(reward, () =>
        {
            // Claimed when the popup calls back and not when it opens. The next round then finds
            // the next reward.
            var loot = seasons.ClaimEndOfWarReward(reward.season, reward.phase);
            // The page behind shows the result of the war from now on.
            menus.Refresh();
            ShowLoot(loot, () => ShowGuildWarsEndOfWarRewardPopup(postAction));
        });
    }

    /// <inheritdoc cref="ShowGuildWarsEndOfWarRewardPopup"/>
    public void ShowGuildWarsEndOfSeasonRewardPopup(Action postAction)
    {
        var seasons = menus.Player.GuildWarProgression;
        // A reward of season 4 gets no countdown once season 5 runs. While season 4 is still the
        // current one, or none is known, the time until the next season is passed.
        if (seasons.GetNextClaimableEndOfSeasonReward() is not { } reward) postAction?.Invoke();
        else menus.guildWarsEndOfSeasonRewardPopup.Get()!.Show(
            reward, seasons.GetCurrentSeason() > reward.season ? null : seasons.GetTimeTilNextSeasonStart(),
            () => ShowLoot(seasons.ClaimEndOfSeasonReward(reward.season), () => ShowGuildWarsEndOfSeasonRewardPopup(postAction)));
    }

    private void ShowLoot(LootResult? loot, Action next)
    {
        // Without rewards the chain goes on at once, so that postAction is still reached.
        if (loot is not { Rewards.Count: > 0 }) next();
        else ShowGenericRewardSequence(loot.Rewards, null, GenericRewardStyle.Normal, next, checkForDraftRewards: true);
    }
}
