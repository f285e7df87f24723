/*
 * Moves the player forward in one or more campaigns by winning the battles up to a wanted level.
 * The buttons that do so all end in Forward, which goes through the campaigns one after another
 * and then waits for a single sync. Going forward can't reach a level that is over, so for that
 * the player is reset before Forward runs.
 */
using System.Collections;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Takes the player to any level of a campaign.</summary>
public sealed class FastForwardContainer : DebugPanel
{
    /// <summary>
    /// _campaign is a position in Campaigns. _level counts from 1, and 0 means that Elements has
    /// yet to pick one.
    /// </summary>
    private int _campaign, _level;
    private bool _claimsPowerLevels = true;

    public override string Name => "Campaigns";
    public override int Order => 10;
    public override bool IsThere => !IsInBattle;

    /// <summary>
    /// Built anew at each read, so _campaign fits only while the campaigns keep their order.
    /// </summary>
    private List<ICampaignProgression> Campaigns => [.. Menus.Player.campaignProgressions.IterateOverAllCampaigns()];
    private ICampaignProgression Chosen => Campaigns[_campaign];

    /// <summary>Returns the number of the level that the player has reached, counted from 1.</summary>
    private static int Reached(ICampaignProgression campaign) => campaign.GetLastLocationIndexReached() + 1;
    /// <summary>
    /// Location indexes count from 0 and levels from 1, so a highest index of 74 means level 75.
    /// </summary>
    private static int Last(ICampaignProgression campaign) => campaign.GetMaxConfiguredLocationIndex() + 1;

    public override IEnumerable<DebugElement> Elements
    {
        get
        {
            // Fills in a level after Choose has cleared it. The clamp gives 1 when the index
            // reached is still 0.
            if (_level == 0) _level = Math.Clamp(Chosen.GetLastLocationIndexReached(), 1, Last(Chosen));
            return
            [
                new DebugChoice("Campaign", Campaigns.ConvertAll(NameOf), () => _campaign, Choose),
                new DebugNumber("Level", 1, Last(Chosen), () => _level, level => _level = level),
                new DebugText(DescribeWay),
                .. !Local.Services.IsBelieved ? [new DebugToggle("Claim power levels on the way", () => _claimsPowerLevels, isOn => _claimsPowerLevels = isOn)] : Array.Empty<DebugElement>(),
                new DebugButton("Fast-forward", () => Forward([(Chosen, _level)])) { Obstacle = () => _level >= Reached(Chosen) ? null : $"Level {_level} is over already. Reset and fast-forward." },
                new DebugButton("Reset and fast-forward", () =>
                {
                    // The target is taken at the tap, as the fields may change before the popup is
                    // confirmed and the reset is done.
                    var to = (Chosen, _level);
                    Menus.messagePopup.Get()!.Show($"Do you want to reset you user state and fast forward to level {_level}?", cancel: true, okCallback: () =>
                    {
                        WaitForServer();
                        Local.Reset(error => End(error, () => Forward([to])));
                    });
                }) { IsDangerous = true },
                new DebugButton("All campaigns to their last level", FastForwardToLastBattleInAllCampaigns),
                .. Chosen.IsLocked() ? [new DebugButton("Open the campaign", () =>
                {
                    Menus.viewCommandExecutor.CheatCampaignUnlock(Chosen.CampaignType, Chosen.CampaignId);
                    Menus.Refresh();
                })] : Array.Empty<DebugElement>(),
            ];
        }
    }

    /// <summary>The panel starts with the player's present level.</summary>
    public override void HandleOnOpened() => Choose(0);

    /// <summary>
    /// With level 5 reached, a choice of 8 gives 3 battles, 5 gives 0, and 4 gives -1, which is
    /// over.
    /// </summary>
    private string DescribeWay() => (_level - Reached(Chosen)) switch
    {
        0 => $"The player has come to level {_level}",
        1 => "1 more battle will be won",
        var battles => battles > 0 ? $"{battles} more battles will be won" : $"Level {_level} is over: only a new player can stand there",
    };

    /// <summary>
    /// The level is cleared, since the former campaign's level may not exist in the new one.
    /// </summary>
    private void Choose(int index)
    {
        (_campaign, _level) = (index, 0);
        QMLogger.LogDebug($"OnCampaignSelected: {index}, {NameOf(Chosen)}");
    }

    /// <summary>Takes the player to the last battle of all usual campaigns. Those of events and the harder ones stay as they are.</summary>
    public void FastForwardToLastBattleInAllCampaigns() => Forward([.. Campaigns.Where(it => it.CampaignType is CampaignType.Standard or CampaignType.Mirror).Select(it => (it, Math.Min(it.FIRST_LOCKED_LEVEL_FOR_PLAYERS, Last(it))))]);

    /// <summary>
    /// A null or empty translation falls back to type and id, so that the choice still has a text.
    /// </summary>
    private static string NameOf(ICampaignProgression it) =>
        KalnLocalization.Translate(KalnLocalization.Ui.CampaignTitleTerm(it.CampaignId, it.CampaignType)) is { Length: > 0 } name ? $"{name} ({it.CampaignType})" : $"{it.CampaignType}_{it.CampaignId}";

    /// <summary>Wins one battle in each frame, as each takes a moment.</summary>
    private void Forward(List<(ICampaignProgression Campaign, int Level)> ways)
    {
        var player = Local;
        Work(Steps());

        IEnumerator Steps()
        {
            foreach (var (campaign, level) in ways)
            {
                KalnViewLogger.AddBreadcrumb(LogTopic.Player, "Fast-Forwarding user to locationindex {0}", level - 1);
                // Only the type and id of the campaign are used, so an object picked before a
                // reset still serves.
                foreach (var step in player.FastForward(campaign.CampaignType, campaign.CampaignId, level, _claimsPowerLevels)) yield return step;
            }
            // Reached after the last campaign, so one sync covers the whole way. Summons are
            // claimed only without an error, but End is called in both cases.
            player.AfterNextSync(error =>
            {
                KalnViewLogger.AddBreadcrumb(LogTopic.Player, "Fast-Forwarding done");
                if (error == null) player.ClaimSummons();
                End(error, LoadAnew);
            });
        }
    }
}
