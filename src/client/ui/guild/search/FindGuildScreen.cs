using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>For somebody without a guild, or a member who looks at others: the one that fits best, all others, and the way to found one.</summary>
public sealed class FindGuildScreen : Behaviour
{
    private const float EmblemSize = 270;

    private MenuSystems _menus = null!;
    private FindGuildWidget _findGuildInstance = null!;
    private SceneObject _head = null!, _body = null!, _inGuildElements = null!, _notInGuildElements = null!;
    private GuildEmblemWidget _emblem = null!;
    private TextLabel _name = null!, _description = null!, _members = null!, _level = null!;
    private Button _join = null!;
    private DisplayableGuild? _best;

    /// <param name="owner">The page; what it took from the pool is back there when it shows itself anew.</param>
    /// <param name="onBackButtonClicked">Leads back to the player's guild.</param>
    public static FindGuildScreen Create(MenuSystems menus, IWidgetOwner owner, RectTransform head, RectTransform body, Action onBackButtonClicked)
    {
        var place = Stack(body);
        var it = place.SceneObject.Add<FindGuildScreen>();
        (it._menus, it._body) = (menus, place.SceneObject);
        it.BuildBest(head, owner.GuiId);
        var back = Row(place);
        Act("", "button.icon", back, onBackButtonClicked, "left").SceneObject.Name = "UI/GuildsScreen_BackToGuild";
        Text("UI/Guilds_Search_Recommended_Text", "title", back).Rim();
        it._inGuildElements = back.SceneObject;
        it._findGuildInstance = FindGuildWidget.Create(menus, owner.GuiId, place, it.ShowBest);
        var below = Row(place);
        below.Padding = new(0, 0, 0, 24);
        Act("", "button.icon", below, () => { }, "info").Explain("UI/Guilds_Info_Title", TermOf(KalnLocalization.Guilds.GuildsInfoTooltip)).SceneObject.Name = "UI/Guilds_Info";
        Act("UI/Guilds_FoundOwn", "button.info", below, menus.viewCommandExecutor.ShowGuildCreatePopup, "flag").Main().Grow();
        it._notInGuildElements = below.SceneObject;
        return it;
    }

    /// <param name="forceLoad">The player has just come.</param>
    public void Show(bool isInGuild, bool forceLoad)
    {
        _inGuildElements.SetActive(isInGuild);
        _notInGuildElements.SetActive(!isInGuild);
        ShowBest(isInGuild ? null : _best);
        _findGuildInstance.Show(forceLoad);
    }

    public void SetVisible(bool isVisible)
    {
        _body.SetActive(isVisible);
        if (!isVisible) _head.SetActive(false);
        if (!isVisible) _findGuildInstance.Deactivate();
    }

    private void BuildBest(RectTransform parent, GuiId guiId)
    {
        var row = Row(parent, 24);
        _head = row.SceneObject;
        var emblem = Shape.New<RectTransform>("Emblem", "", row).Size(EmblemSize, EmblemSize);
        Light("own/60", emblem, Align.MiddleCenter, 0, 0, 640, 640);
        _emblem = _menus.WidgetPool.GetInstance(guiId, _menus.WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), emblem);
        At(_emblem, Align.MiddleCenter, 0, 0, EmblemSize, EmblemSize);
        var words = Stack(row, 12).Grow();
        _name = Text("", "display", words).Rim(4);
        (_name.MinSize, _name.MaxSize, _name.Wrap, _name.Alignment) = (44, 92, false, Align.MiddleLeft);
        _description = Text("", "body", words).In("muted+30");
        var facts = Row(words, 12);
        _members = Fact("people", "text");
        _members.Transform.Parent!.NameAtRest("UI/GuildsScreen_Details_Title");
        _level = Fact("grow", "cyan");
        _join = Act("", "button.primary", words, HandleOnJoinBest).Main().Breathe();
        // Whoever leaves a guild has to wait for the next one.
        _join.SceneObject.Add<Irrevocable>();
        row.Tap(ShowDetails).SceneObject.Name = "UI/GuildsScreen_Best";
        _head.SetActive(false);

        TextLabel Fact(string sign, string color)
        {
            var fact = Row(facts, 10, "pill");
            fact.Padding = new(14, 18, 6, 6);
            Sign(sign, color, fact, 34);
            return Text("", "body", fact);
        }
    }

    private void ShowBest(DisplayableGuild? guild)
    {
        var isShown = guild != null && !_menus.Player.guildProgression.IsInGuild();
        _head.SetActive(isShown);
        Layout.MarkDirty((RectTransform)_head.Transform.Parent!);
        _best = guild;
        if (!isShown) return;
        _emblem.Show(guild!.EmblemId);
        _name.Text = PlayerText.Of(guild.Name);
        _description.Text = PlayerText.Of(guild.Description);
        _members.Text = $"{guild.MembersAmount}/{guild.MaxMembersAmount}";
        _level.Say(KalnLocalization.Guilds.GuildLevelInspectPopup.LevelTitle, guild.Level.GetValue());
        _join.GetInChildren<TextLabel>(inactive: true)[0].Say(
            guild.GuildJoinType == GuildJoinType.AUTO_ACCEPT ? "UI/GuildsScreen_DetailsPopup_JoinButton_Title"
            : _menus.Player.guildProgression.CanSendRequestToJoinGuild(guild.Id ?? "") == GuildJoinRequestResult.PendingRequest ? "UI/GuildRequest_JoinCriteria_Asked" : "UI/GuildRequest_JoinButton_Request");
        _join.SceneObject.Name = "UI/GuildsScreen_JoinBest";
    }

    /// <summary>Where something speaks against it, the guild's own page tells what.</summary>
    private void HandleOnJoinBest()
    {
        if (_best?.Id is not { } guildId) return;
        if (_best.GuildJoinType == GuildJoinType.AUTO_ACCEPT && _menus.Player.guildProgression.GetJoinCooldown() == null) _menus.viewCommandExecutor.JoinGuild(guildId);
        else ShowDetails();
    }

    private void ShowDetails()
    {
        if (_best?.Id is { } guildId) _menus.viewCommandExecutor.ShowGuildDetailsPopup(guildId);
    }
}
