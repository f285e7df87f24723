using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The guild's quests. Contributions of other members are shown at once.</summary>
public sealed class GuildQuestsScreen : Behaviour, IGuildScreenTab, IWidgetOwner
{
    private const float SecondsBetweenTaps = 0.4f;

    private readonly Dictionary<QuestId, GuildQuestWidget> _shown = [];
    private MenuSystems _menus = null!;
    private IGuildQuestProgression _quests = null!;
    private SceneObject _noActiveQuestsGroup = null!;
    private WidgetList<GuildQuestWidget> _widgets = null!;
    private bool _isShown;
    private int _count;

    /// <summary>Until when taps open no other page: after claiming a quest the next one may have moved under the finger.</summary>
    private float _leadsAwayFrom;

    public IWidgetPool WidgetPool => _menus.WidgetPool;
    public GuiId GuiId { get; private set; }
    public ITooltipManager? TooltipManager => _menus.TooltipManager;

    /// <param name="parent">A layout in which the quests take the remaining height.</param>
    public static GuildQuestsScreen Create(MenuSystems menus, GuiId guiId, EngineObject parent)
    {
        var place = Stack(parent);
        var it = place.SceneObject.Add<GuildQuestsScreen>();
        (it._menus, it.GuiId, it._quests) = (menus, guiId, menus.Player.guildQuestProgression);
        it._noActiveQuestsGroup = Nothing("scroll", "rare", "UI/GuildsScreen_NoQuests_Title", "UI/GuildsScreen_NoQuests", place, Align.UpperCenter, 0, -60).SceneObject;
        it._widgets = new(it, Scroll(place));
        it._quests.OnGuildQuestAdded += it.HandleOnAdded;
        it._quests.OnGuildQuestUpdated += it.HandleOnUpdated;
        it._quests.OnGuildQuestClaimedByGuild += it.HandleOnClaimedByGuild;
        return it;
    }

    public void Populate() => Show();
    public void Activate() => Show();
    public void UpdateUi() => Show();

    public void Deactivate()
    {
        if (_isShown) WidgetPool.ReturnAllTrackedInstances(this);
        _shown.Clear();
        _isShown = false;
    }

    public void ResetScreen() => Deactivate();

    /// <summary>Removes the row of the quest. The other rows stay as they are.</summary>
    public void OnQuestClaimed(QuestId questId)
    {
        if (_shown.Remove(questId, out var widget)) widget.ReturnToPool();
    }

    protected override void OnDestroyed()
    {
        if (_quests == null) return;
        _quests.OnGuildQuestAdded -= HandleOnAdded;
        _quests.OnGuildQuestUpdated -= HandleOnUpdated;
        _quests.OnGuildQuestClaimedByGuild -= HandleOnClaimedByGuild;
    }

    private void Show()
    {
        Deactivate();
        _isShown = true;
        _menus.Player.FeatureUnlocker.TryMark(Seen.GuildQuests);
        var quests = _quests.GetQuestModels().OrderByDescending(quest => quest.Status()).ToList();
        if (quests.Count < _count) _leadsAwayFrom = Clock.RealNow + SecondsBetweenTaps;
        _count = quests.Count;
        foreach (var quest in quests)
        {
            var widget = _shown[quest.Id] = _widgets.Add();
            widget.Show(quest, Show, () => Clock.RealNow >= _leadsAwayFrom);
        }
        ShowWhetherDone();
    }

    /// <summary>Shows a message when no row is visible, as rows of claimed and finished quests are hidden.</summary>
    private void ShowWhetherDone() => _noActiveQuestsGroup.SetActive(_shown.Values.All(widget => !widget.SceneObject.ActiveSelf));

    private void HandleOnAdded(QuestId questId)
    {
        if (_isShown) Show();
    }

    private void HandleOnUpdated(QuestId questId)
    {
        if (_shown.TryGetValue(questId, out var widget) && _quests.GetQuestModels().Find(quest => quest.Id == questId) is { } model) widget.UpdateProgress(model);
        if (_isShown) ShowWhetherDone();
    }

    private void HandleOnClaimedByGuild(QuestId questId)
    {
        // Players who joined the guild too late can't claim anything.
        if (_quests.IsParticipationLocked(questId)) OnQuestClaimed(questId);
        HandleOnUpdated(questId);
    }
}
