/*
 * Builds the guild search in two places: the best suggestion goes into the page's head, and the
 * list with its buttons into the body. FindGuildWidget loads the guilds and reports the first
 * suggestion to ShowBest, which fills or hides the head and keeps the guild in _best for the taps.
 * Show picks the rows for members or for players without a guild, then starts the list.
 * SetVisible(false) hides both places and stops the list.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The search for a guild, for players without one and for members who look at others: the best suggestion, a list, and the button to found a guild.</summary>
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

    /// <param name="owner">The page, which returns its widgets to the pool before it is filled again.</param>
    /// <param name="onBackButtonClicked">Called to return to the player's guild.</param>
    public static FindGuildScreen Create(MenuSystems menus, IWidgetOwner owner, RectTransform head, RectTransform body, Action onBackButtonClicked)
    {
        var place = Stack(body);
        var it = place.SceneObject.Add<FindGuildScreen>();
        (it._menus, it._body) = (menus, place.SceneObject);
        // Needs _menus, as the emblem comes from its pool, and has to run before the list can call
        // ShowBest, which writes to these labels.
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

    /// <param name="forceLoad">Whether the guilds are loaded again, as the player has just opened the page.</param>
    public void Show(bool isInGuild, bool forceLoad)
    {
        _inGuildElements.SetActive(isInGuild);
        _notInGuildElements.SetActive(!isInGuild);
        // A list that stays loaded doesn't report its best guild again, so the last one is shown
        // from here, with its join text renewed. For members null clears it.
        ShowBest(isInGuild ? null : _best);
        _findGuildInstance.Show(forceLoad);
    }

    public void SetVisible(bool isVisible)
    {
        _body.SetActive(isVisible);
        // Only hiding touches the head. When the page becomes visible, ShowBest decides whether
        // there is a guild to show.
        if (!isVisible) _head.SetActive(false);
        // Deactivate also makes the list ignore an answer still on its way, which could otherwise
        // bring the head back through ShowBest.
        if (!isVisible) _findGuildInstance.Deactivate();
    }

    private void BuildBest(RectTransform parent, GuiId guiId)
    {
        var row = Row(parent, 24);
        _head = row.SceneObject;
        var emblem = Shape.New<RectTransform>("Emblem", "", row).Size(EmblemSize, EmblemSize);
        Light("own/60", emblem, Align.MiddleCenter, 0, 0, 640, 640);
        // Fetched once; ShowBest only gives it another emblem id.
        _emblem = _menus.WidgetPool.GetInstance(guiId, _menus.WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), emblem);
        At(_emblem, Align.MiddleCenter, 0, 0, EmblemSize, EmblemSize);
        var words = Stack(row, 12).Grow();
        // The settings below keep the name on one line, with a size between 44 and 92.
        _name = Text("", "display", words).Rim(4);
        (_name.MinSize, _name.MaxSize, _name.Wrap, _name.Alignment) = (44, 92, false, Align.MiddleLeft);
        _description = Text("", "body", words).In("muted+30");
        var facts = Row(words, 12);
        _members = Fact("people", "text");
        // Fact returns the label, so its parent, the whole pill, gets the name.
        _members.Transform.Parent!.NameAtRest("UI/GuildsScreen_Details_Title");
        _level = Fact("grow", "cyan");
        _join = Act("", "button.primary", words, HandleOnJoinBest).Main().Breathe();
        // Joining can't be undone at once: players who leave a guild have to wait before they can join another one.
        _join.SceneObject.Add<Irrevocable>();
        // The row around the join button opens the details, so a guild can be looked at before
        // joining.
        row.Tap(ShowDetails).SceneObject.Name = "UI/GuildsScreen_Best";
        // Hidden until ShowBest receives a guild.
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
        // Membership is checked here too, because the list reports its first suggestion to members
        // as well.
        var isShown = guild != null && !_menus.Player.guildProgression.IsInGuild();
        _head.SetActive(isShown);
        // Marked before the early return, so that the parent is laid out anew when the head
        // disappears, too.
        Layout.MarkDirty((RectTransform)_head.Transform.Parent!);
        _best = guild;
        if (!isShown) return;
        _emblem.Show(guild!.EmblemId);
        _name.Text = PlayerText.Of(guild.Name);
        _description.Text = PlayerText.Of(guild.Description);
        _members.Text = $"{guild.MembersAmount}/{guild.MaxMembersAmount}";
        _level.Say(KalnLocalization.Guilds.GuildLevelInspectPopup.LevelTitle, guild.Level.GetValue());
        // The text follows what a tap can lead to: open guilds offer joining, a pending request
        // shows that the player has asked, and the rest offer a request. The label is found even
        // while inactive.
        _join.GetInChildren<TextLabel>(inactive: true)[0].Say(
            guild.GuildJoinType == GuildJoinType.AUTO_ACCEPT ? "UI/GuildsScreen_DetailsPopup_JoinButton_Title"
            : _menus.Player.guildProgression.CanSendRequestToJoinGuild(guild.Id ?? "") == GuildJoinRequestResult.PendingRequest ? "UI/GuildRequest_JoinCriteria_Asked" : "UI/GuildRequest_JoinButton_Request");
        _join.SceneObject.Name = "UI/GuildsScreen_JoinBest";
    }

    /// <summary>If the player can't join the guild at once, its popup opens and tells why.</summary>
    private void HandleOnJoinBest()
    {
        if (_best?.Id is not { } guildId) return;
        // Joins directly only if the guild accepts everyone and no cooldown is running. An open
        // guild during a cooldown, or one that wants a request, opens the popup instead.
        if (_best.GuildJoinType == GuildJoinType.AUTO_ACCEPT && _menus.Player.guildProgression.GetJoinCooldown() == null) _menus.viewCommandExecutor.JoinGuild(guildId);
        else ShowDetails();
    }

    private void ShowDetails()
    {
        // Without a suggestion, or with one that has no id, the tap does nothing.
        if (_best?.Id is { } guildId) _menus.viewCommandExecutor.ShowGuildDetailsPopup(guildId);
    }
}
