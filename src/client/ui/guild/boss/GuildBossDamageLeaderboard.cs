/*
 * Lists how much damage each contributor has done to a boss and its guards, one pooled row per
 * contribution. The leaderboard finds the highest boss damage and passes it to the rows, so that
 * their bars share one scale. It doesn't sort: the rank is the position in the list, which the
 * caller has to supply in the right order. A row keeps its contribution for the tap that opens the
 * player's profile, and gets its avatar from the pool.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The damage that each member of the guild has done to a boss and its guards.</summary>
/// <param name="place">The layout to which the rows are added.</param>
public sealed class GuildBossEncounterDamageLeaderboard(IWidgetOwner owner, Component place)
{
    private readonly WidgetList<GuildBossEncounterDamageLeaderboardEntryWidget> _rows = new(owner, place);
    private readonly TextLabel _noEntries = Text("UI/GuildBoss_NoContributions", "body.center", place).In("muted+20");

    /// <summary>The previous rows have to be back in the pool.</summary>
    public void Show(List<GuildBossPlayerContributionSummary> contributions)
    {
        _noEntries.SceneObject.SetActive(contributions.Count == 0);
        // Max throws on an empty list of numbers, hence the separate case.
        var most = contributions.Count == 0 ? 0 : contributions.Max(it => it.BossDamage);
        var hasHighlighted = false;
        foreach (var (i, contribution) in contributions.Index())
        {
            // Only the first entry of the player's own is highlighted. The flag is updated after
            // the call, as it would otherwise rule out that very entry.
            _rows.Add().Show(contribution, i + 1, most, contribution.Player.me && !hasHighlighted);
            hasHighlighted |= contribution.Player.me;
        }
    }
}

public sealed class GuildBossEncounterDamageLeaderboardEntryWidget : PoolableWidget
{
    private const float AvatarSize = 76, BarWidth = 330;

    private GuildBossPlayerContributionSummary _contribution = null!;
    private TextLabel _rank = null!, _name = null!, _battles = null!, _guards = null!;
    private RectTransform _avatarPlace = null!;
    private RectProgressBar _damage = null!;
    private PlayerAvatarWidget? _avatar;

    /// <param name="most">The damage of the best member.</param>
    public void Show(GuildBossPlayerContributionSummary contribution, int rank, int most, bool isHighlighted)
    {
        _contribution = contribution;
        // Ranks start at 1, so the first, third and fifth rows get the plain style and those
        // between the other one. The highlight takes precedence over both.
        this.Style(isHighlighted ? "line.own" : rank % 2 == 1 ? "line" : "line.odd");
        _rank.Text = $"{rank}";
        // A contributor without a name, null or empty, is shown with the term for someone who is
        // not a member.
        if (string.IsNullOrEmpty(contribution.Player.displayName)) _name.Say(KalnLocalization.Guilds.NotAMemberPlayerName);
        else _name.Say(PlayerText.Of(contribution.Player.displayName));
        _battles.Say(KalnLocalization.GuildBoss.GuildBossBattleBriefingPopup_Contribution_AmountOfBattles, contribution.AmountOfBattles);
        // If nobody has damaged the boss, most is 0; the bar then gets 1 as its range instead of 0
        // and stays empty. With 800 as the most, a contribution of 200 fills a quarter.
        _damage.Init(Math.Max(1, most));
        _damage.ImmediatelySetValue(contribution.BossDamage);
        _damage.Text.Text = Numbers.Write(contribution.BossDamage);
        _guards.Say("UI/GuildBoss_DamageToGuards", ("AMOUNT", contribution.CrystalDamage));
        // Fetched once for each stay outside the pool; a repeated Show only changes the picture.
        if (_avatar == null) _avatar = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(AvatarSize, AvatarSize), _avatarPlace);
        _avatar.Show(contribution.Player.avatar);
    }

    public void OnPlayerTapped()
    {
        // The player's own profile has a popup of its own, which needs no id.
        if (_contribution.Player.me) ViewCommandExecutor.ShowCurrentPlayerProfilePopup(null);
        else ViewCommandExecutor.ShowPlayerProfilePopup(_contribution.Player.userId, _contribution.Player.displayName ?? "", _contribution.Player.avatar);
    }

    public override void ReturnToPool()
    {
        base.ReturnToPool();
        // Without this the next Show would go on using an avatar that may by then belong to
        // another widget.
        _avatar = null;
    }

    protected override void Build()
    {
        this.AsRow(18, "line").Padding = new(20, 24, 12, 12);
        _rank = Text("", "number.center", Shape.New<RectTransform>("Place", "", this).Size(48, AvatarSize), Align.MiddleCenter, 0, 0, 60, 44, Align.MiddleCenter).In("muted");
        _avatarPlace = Shape.New<RectTransform>("Avatar", "", this).Size(AvatarSize, AvatarSize);
        var words = Stack(this, 0).Grow();
        _name = Text("", "heading", words);
        _battles = Text("", "caption", words);
        var damage = Stack(this, 2);
        // Fixes the width of this column, so that the bars line up in all rows while the names
        // take up the remaining space.
        var width = damage.SceneObject.Add<LayoutElement>();
        (width.PreferredWidth, width.FlexibleWidth) = (BarWidth, 0);
        _damage = Progress(damage, "bar.fill.enemy", 42);
        _damage.Size(BarWidth, 42);
        // The best member's bar is full by design, which is no event to light up for.
        _damage.LightsUpWhenFull = false;
        _guards = Text("", "caption", damage);
        this.Tap(OnPlayerTapped);
    }
}
