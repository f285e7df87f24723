/*
 * Fills the guild's part of the level-up sequence whose general course lies in the base class.
 * Make builds the column once and assigns the base's level labels along the way. Show then sets
 * the guild's name, emblem and improvements and passes level and rewards on to Begin. The
 * improvements stay transparent until ShowAdditionalInfo is called, which relies on the state that
 * Show left in _notes.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<GuildLevelUpSequenceScreen> guildLevelUp => field ??= Create<GuildLevelUpSequenceScreen>();
}

/// <summary>Shows the guild's new level, the reward for each member, and the guild's improvements.</summary>
public sealed class GuildLevelUpSequenceScreen : ALevelUpSequenceScreen
{
    private const float EmblemSize = 290;

    private TextLabel _guildName = null!;
    private GuildEmblemWidget _guildEmblem = null!;
    private WidgetList<GuildImprovementInfoWidget> _additionalInfo = null!;
    private SceneObject _notes = null!;

    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    public void Show(
        Level newGuildLevel, List<LootReward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> resourceBarAnimationTriggers,
        List<GuildImprovementInfoWidget.Improvement>? guildImprovements, string? emblemId, string? guildName)
    {
        // Takes back the improvement rows of the previous level-up; the emblem is not tracked and
        // stays.
        ReturnAllTrackedInstancesToPool();
        _guildName.Text = PlayerText.Of(guildName);
        _guildEmblem.Show(emblemId);
        foreach (var improvement in guildImprovements ?? []) _additionalInfo.Add().Show(improvement);
        // A null list and an empty one both switch the box off, and ShowAdditionalInfo later reads
        // this state.
        _notes.SetActive(guildImprovements is { Count: > 0 });
        // The notes are invisible until then, but keep their place.
        _notes.GetOrAddComponent<CanvasGroup>().Alpha = 0;
        // Called last, so that the sequence starts with all of the guild's content in place.
        Begin(newGuildLevel, rewards, resourceBarAnimationTriggers);
    }

    /// <summary>
    /// Returns the duration of this step, which is 0 when there are no improvements to show.
    /// </summary>
    protected override float ShowAdditionalInfo()
    {
        if (!_notes.ActiveSelf) return 0;
        _notes.Transform.Pop(0, 1.2f);
        return Motion.Slow;
    }

    internal override void Make()
    {
        // The parts are added to the column from top to bottom, so the order of the calls below is
        // the order on the screen.
        var column = MakeColumn();
        Text("UI/GuildLevelUpSequence_Title", "title.center", column).Rim().Explain("UI/GuildLevelInspectPopup_Title", "UI/GuildLevelUpSequence_Tooltip");
        var guild = Shape.New<RectTransform>("Guild", "", column).Size(0, EmblemSize);
        Light("own/70", guild, Align.MiddleCenter, 0, 0, 1100, 1100, "rays").Spin();
        Light("own/55", guild, Align.MiddleCenter, 0, 0, 720, 720);
        // Taken with GetInstance and not as a tracked instance, so one emblem serves each Show.
        _guildEmblem = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), guild);
        At(_guildEmblem, Align.MiddleCenter, 0, 0, EmblemSize, EmblemSize);
        // The plates for the old and the new level stand 290 to either side of the emblem's
        // middle. The emblem reaches 145 from there, which leaves a gap of 75 to this plate, whose
        // half width is 70, and 50 to the wider one.
        var before = Panel("plate", guild, Align.MiddleCenter, -290, 0, 140, 124);
        LevelBefore = Text("", "title.center", before, Align.MiddleCenter, 0, 2, 120, 80, Align.MiddleCenter).In("muted+20");
        var now = Panel("plate.next", guild, Align.MiddleCenter, 290, 0, 190, 168);
        LevelNow = Text("", "display", now, Align.MiddleCenter, 0, 4, 160, 120, Align.MiddleCenter).In("goldText");
        LevelNow.OutlineWidth = 0;
        _guildName = Text("", "display", column).Rim(4);
        _guildName.Alignment = Align.MiddleCenter;
        MakeRewards(column);
        var notes = Stack(column, 10, "pill.low");
        (notes.Padding, _notes) = (new(24, 24, 14, 14), notes.SceneObject);
        _additionalInfo = new(this, notes);
        MakeContinue(column);
    }
}
