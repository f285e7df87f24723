/*
 * Shows a guild quest with its participants, grouped by reward tier. Show displays the header and
 * a loading text at once and requests the participants; the answer leads to ShowParticipants,
 * which shows either the list or an error text. Each request has a number, so that a late answer
 * cannot fill a popup that has moved on to another quest. Places are counted from 0 throughout and
 * become numbers from 1 only in the texts.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Init runs as part of the creation, so the player is set before Show can use it.
    /// </summary>
    public IMenu<GuildMissionInfoPopup> guildMissionInfo => field ??= Create<GuildMissionInfoPopup>(it => it.Init(Player));
}

/// <summary>Lists how much each member has done for a quest of the guild, and the rewards for it.</summary>
public sealed class GuildMissionInfoPopup : PanelPopup
{
    private const float MostHeight = 900, WideHeight = 560, LeastParticipation = 0.001f;

    private UserProgression _player = null!;
    private WidgetList<GuildQuestHeader> _header = null!;
    private WidgetList<GuildMissionTierWidget> _tiers = null!;
    private WidgetList<GuildMissionParticipantWidget> _participants = null!;
    private TextLabel _rewardInfo = null!;
    private ScrollRect _contributions = null!;
    private SceneObject _loadingGroup = null!, _errorGroup = null!;

    /// <summary>The number of the last request. Answers to earlier ones are ignored.</summary>
    private int _requests;

    protected override string Title => "UI/GuildMissions_Participants";
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    public void Init(UserProgression player) => _player = player;

    public void Show(IGuildQuestModel questModel, Action? onTimerFinished)
    {
        ReturnAllTrackedInstancesToPool();
        _header.Add().Show(questModel, onTimerFinished);
        _rewardInfo.Say(questModel.IsParticipationLocked() ? KalnLocalization.Guilds.GUildMissions_InfoPopup_RewardInfo_Locked : KalnLocalization.Guilds.GUildMissions_InfoPopup_RewardInfo_Eligible);
        // The three areas are set before the request is sent. Otherwise an answer that came at
        // once would be covered by the loading state again.
        _loadingGroup.SetActive(true);
        _errorGroup.SetActive(false);
        _contributions.SceneObject.SetActive(false);
        AnimateShow();
        // The function below captures this local copy, while the field moves on with each Show. If
        // quest A is request 1 and quest B request 2, the answer for A finds 2 in the field and is
        // dropped.
        var request = ++_requests;
        _player.guildQuestProgression.FetchQuestParticipants(questModel.Id, (error, response) =>
        {
            // The answer may also come after the popup is gone or hidden, when there is nothing
            // left to fill. An error is passed on as a null response.
            if (this != null && _requests == request && !IsHidden()) ShowParticipants(questModel, error == null ? response : null);
        });
    }

    /// <summary>The member's share of all tasks, at least a thousandth for anybody who took part.</summary>
    public static float CalculateParticipation(IReadOnlyList<QuestTask> tasks, List<QuestTaskProgressDto>? taskProgress)
    {
        // Each task adds its done fraction, and tasks without a maximum add 0 instead of dividing
        // by it. The cast to float prevents integer division. With maxima 10 and 4 and amounts 5
        // and 1, the sum is 0.5 + 0.25 = 0.75, and the share of two tasks is 0.375.
        var sum = (taskProgress ?? []).Sum(done => tasks.ElementAtOrDefault(done.taskIndex) is var task && task.MaxProgress() > 0 ? done.amount / (float)task.MaxProgress() : 0);
        // The lower limit keeps small shares visible in a text with one decimal: 1 of 5000 would
        // be 0.0002 and read as 0.0%, but becomes 0.001 and reads as 0.1%.
        return sum > 0 ? Math.Clamp(sum / Math.Max(1, tasks.Count), LeastParticipation, 1) : 0;
    }

    protected override void Build()
    {
        _header = new(this, Stack(Body, 0));
        _rewardInfo = Text("", "body", Body).In("muted+20");
        _loadingGroup = Text("UI/LoadingView_Loading_Text", "body.center", Body).SceneObject;
        _errorGroup = Text("UI/GuildMissions_InfoPopup_Error", "body.center", Body).SceneObject;
        var list = Scroll(Body, spacing: 8);
        _contributions = list.GetInParents<ScrollRect>(true)!;
        (_tiers, _participants) = (new(this, list), new(this, list));
    }

    protected override void Fit() => _contributions.FitHeight(PageLayout.IsWide ? WideHeight : MostHeight);

    private void ShowParticipants(IGuildQuestModel quest, FetchQuestParticipantsResponseDto? response)
    {
        _loadingGroup.SetActive(false);
        var (guild, tiers, participants) = (_player.guildProgression.GetCurrentGuildState(), quest.GetRewardTierTemplate(), response?.participants ?? []);
        // All three are needed for the list. An answer with an empty list of participants is no
        // error.
        if (response == null || guild == null || tiers is not { Count: > 0 })
        {
            _errorGroup.SetActive(true);
            return;
        }
        var tasks = quest.Tasks();
        // The tiers must be sorted by position, and a participant's index in the answer is the
        // place. With positions 0, 3 and 10 and 5 participants, the first tier takes places 0 to
        // 2, the second 3 and 4, and the third ends the loop.
        foreach (var (i, tier) in tiers.Index())
        {
            if (tier.position >= participants.Count) break;
            // The last tier has no end; int.MaxValue tells the tier widget to leave the range
            // open.
            var next = i + 1 < tiers.Count ? tiers[i + 1].position : int.MaxValue;
            _tiers.Add().Show(tier, next);
            for (var place = tier.position; place < next && place < participants.Count; place++)
                _participants.Add().Show(place, guild.GetGuildMember(participants[place].playerId), participants[place].playerId, CalculateParticipation(tasks, participants[place].taskProgress));
        }
        _contributions.SceneObject.SetActive(true);
        // The height is fitted again now that the list is active and filled.
        Fit();
    }
}

/// <summary>The heading of a group of places with the same reward.</summary>
internal sealed class GuildMissionTierWidget : PoolableWidget
{
    private TextLabel _positions = null!, _payout = null!;
    private SceneObject _payoutPlace = null!;

    /// <param name="next">The place at which the next group begins.</param>
    public void Show(RewardTierConfigDto tier, int next)
    {
        var first = tier.position + 1;
        // The next tier's position, counted from 0, equals this tier's last place counted from 1.
        // Position 3 with next 10 gives "4 - 10", and position 0 with next 1 gives just "1".
        _positions.Text = next == first ? $"{first}" : next == int.MaxValue ? $"{first} - " : $"{first} - {next}";
        // The widget can only show guild coins, so that other rewards are reported.
        if (tier.rewards is { Count: > 0 } and not [{ id: nameof(ResourceType.guildCredits) }])
            KalnViewLogger.Log("Unsupported reward config for guild quest reward tier.", KalnCore.LogTopic.Guild, KalnCore.LogLevel.Warning);
        // Only the first reward counts; without one the amount is 0 and the pill is hidden.
        var amount = tier.rewards is [var reward, ..] ? reward.amount : 0;
        _payout.Text = KalnLocalization.Guilds.GuildMissions_Widget_Reward_Credits_Specific_String(amount);
        _payoutPlace.SetActive(amount > 0);
    }

    protected override void Build()
    {
        this.AsRow(12).Padding = new(12, 12, 10, 0);
        _positions = Text("", "heading", this).In("muted+30").Grow();
        var payout = Row(this, 8, "pill");
        payout.Padding = new(12, 16, 4, 4);
        Sign(RewardWidget.SignOf(ResourceType.guildCredits), payout, 34);
        _payout = Text("", "number", payout);
        payout.Explain(TermOf(KalnLocalization.Guilds.GuildMissions_InfoPopup_Tooltip_ParticipationBracket));
        _payoutPlace = payout.SceneObject;
    }
}

internal sealed class GuildMissionParticipantWidget : PoolableWidget
{
    private const float AvatarSize = 76;

    private RectTransform _avatarPlace = null!;
    private TextLabel _place = null!, _name = null!, _share = null!;
    private PlayerAvatarWidget? _avatar;
    /// <summary>
    /// The tap handler is registered once in Build and reads this field, so a reused row opens the
    /// profile of the player it shows now.
    /// </summary>
    private (string Id, string Name, AvatarData Avatar, bool IsMe) _who;

    /// <param name="place">The place, counted from 0.</param>
    /// <param name="member">The member; null for a player who has left the guild.</param>
    public void Show(int place, GuildMember? member, string? playerId, float participation)
    {
        // A player who is no longer a member gets a substitute name and the default avatar but
        // keeps the id.
        _who = (playerId ?? "", member?.NullSafePlayerName() ?? KalnLocalization.Guilds.NotInGuildPlayerName(), member?.avatar ?? AvatarData.CreateDefault(), member?.IsMe == true);
        // The player's own row takes precedence over the alternating stripes.
        this.Style(_who.IsMe ? "line.own" : place % 2 == 0 ? "line" : "line.odd");
        _place.ShowRank(place);
        _name.Text = PlayerText.Of(_who.Name);
        // The P1 format multiplies by 100 itself, so the share is passed as a fraction from 0 to
        // 1.
        _share.Text = participation.ToString("P1", Numbers.Format);
        if (_avatar == null) _avatar = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(AvatarSize, AvatarSize), _avatarPlace);
        _avatar.Show(_who.Avatar);
    }

    public override void ReturnToPool()
    {
        base.ReturnToPool();
        // Makes the next Show borrow a new avatar, since this one no longer belongs to the row.
        _avatar = null;
    }

    protected override void Build()
    {
        this.AsRow(16, "line").Padding = new(16, 24, 10, 10);
        _place = Text("", "number.center", this);
        // Keeps the avatars in line below each other although the ranks differ in width.
        _place.SceneObject.Add<LayoutElement>().MinWidth = 60;
        _avatarPlace = Shape.New<RectTransform>("Avatar", "", this).Size(AvatarSize, AvatarSize);
        _name = Text("", "heading", this).Grow();
        _share = Text("", "heading", this).In("gold");
        this.Tap(() => PvpLeaderboardElement.ShowProfile(_who.Id, _who.Name, _who.Avatar, _who.IsMe, Menus));
    }
}
