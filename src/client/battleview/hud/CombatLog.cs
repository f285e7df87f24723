/*
 * Turns the actions of a battle into rich text and lists them in a searchable screen.
 * CombatLogScreen subscribes to the logger and replays its earlier actions through the same
 * handler that receives new ones. For each action the handler adds a CombatActionElement, which
 * asks the screen's shared CombatDataInterpreter for a headline and for a line per step, then
 * sizes itself to the result. The element also keeps a copy of the text without markup, and the
 * search switches elements on or off by it. OnCreated has to run before the first action arrives,
 * because it builds the container, the search field and the empty notice that the handler uses.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Engine;
using Engine.Views;
using KalnBattle;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Converts the effects of abilities to text.</summary>
public sealed class CombatDataInterpreter(IMatchState state)
{
    private const int HeaderHighlightSize = 110, TextHighlightSize = 110;

    /// <summary>The tags that name the source of a step. The first one that is present counts.</summary>
    private static readonly (TagKey Tag, Type Names)[] _sources =
    [
        (TagKey.Additional_Hit_Source, typeof(EffectType)), (TagKey.Effect_Type, typeof(EffectType)), (TagKey.Passive_Ability_Type, typeof(TriggeredAbilityType)),
        (TagKey.Active_Ability_Type, typeof(ActiveAbilityType)),
    ];

    /// <summary>Returns an empty text for all actions except the use of an ability by a unit or a machine.</summary>
    public string InterpretAction(CombatAction action)
    {
        if (action.GroupType is not (GroupType.User_UseAbility or GroupType.Ability_Power) || action.Caster?.IsActor() != true) return "";
        var isUsed = action.GroupType == GroupType.User_UseAbility;
        // The group type decides which enum the source id is parsed as. If parsing fails, the
        // ability stays null and the level is left out, but the headline still shows the raw
        // source id.
        var ability = isUsed
            ? Enum.TryParse(action.SourceId, out ActiveAbilityType active) ? action.Caster.GetAbilityState(active) : null
            : Enum.TryParse(action.SourceId, out TriggeredAbilityType triggered) ? action.Caster.GetAbilityState(triggered) : null;
        var level = ability is { } known ? $"({known.Level.GetValue()})" : "";
        var target = action.Target == null ? "" : " on " + GetEntityName(action.Target, header: true);
        return $"{GetEntityName(action.Caster, header: true)}{(isUsed ? " used ability" : " activated")} <color=yellow>{HighlightHeaderText(action.SourceId)}</color>{level}{target}";
    }

    /// <summary>Returns an empty text for steps that are not listed.</summary>
    public string InterpretStep(CombatStep step)
    {
        var text = InterpretStepType(step);
        if (text == "") return "";
        // The order of the table decides: a step with both Effect_Type and Active_Ability_Type is
        // credited to the effect. A value without a name in its enum appears as its number.
        foreach (var (tag, names) in _sources)
            if (step.Tags.TryGetValue(tag, out var value)) return $"{text} from {HighlightText(Enum.ToObject(names, value).ToString())}";
        return text;
    }

    public string InterpretStepType(CombatStep step)
    {
        // A missing amount is read as 0. Damage and healing steps then fail their guards, reach
        // the default case and leave no line in the log.
        var amount = step.Tags.GetValueOrDefault(TagKey.Amount);
        switch (step.StepType)
        {
            case StepType.UnitDamaged when amount > 0:
                var critical = step.Tags.GetValueOrDefault(TagKey.Attack_DidCrit) == 1 ? "critical " : "";
                return $"-{Name(TagKey.Attacker_Id)} dealt <color=red>{HighlightText(amount)}</color> {HighlightText($"{(DamageProfileType)step.Tags.GetValueOrDefault(TagKey.DamageProfileType)}")} {critical}damage to {Name(TagKey.Target_Id)}";
            case StepType.HealInfo when amount > 0:
                return $"-{Name(TagKey.Caster_Id)} healed <color=green>{HighlightText(amount)}</color> health to {GetEntityName(step.Entity, header: false)}";
            case StepType.AddUnit:
                var team = Entity(TagKey.Unit_Owner_Id)?.GetCurrentTeamId(state);
                return $"-{(step.Tags.GetValueOrDefault(TagKey.Unit_IsSummoned) == 1 ? "Summoned" : "Added")} unit {GetEntityName(step.Entity, header: false)} to player {HighlightText($"{team}")}";
            // A step can set health, attack or both, which gives up to two lines. An attack of 20
            // with a modification of 5 is shown as 25; without that tag, 0 is added. If neither
            // value is present, the joined text is empty and InterpretStep drops the step. A
            // source is appended after the last line.
            case StepType.ChangeStats:
                List<string> lines = [];
                if (step.Tags.TryGetValue(TagKey.UnitStats_InitRemainingHealth, out var health)) lines.Add("-Health set to " + HighlightText(health));
                if (step.Tags.TryGetValue(TagKey.UnitStats_Attack, out var attack)) lines.Add("-Attack set to " + HighlightText(attack + step.Tags.GetValueOrDefault(TagKey.UnitStats_Attack_Modification)));
                return string.Join('\n', lines);
            case StepType.Resurrect: return "-Resurrected " + GetEntityName(step.Entity, header: false);
            default: return "";
        }

        // Gives null for a missing tag, which GetEntityName turns into an empty name, so the
        // sentence is still built.
        IEntity? Entity(TagKey tag) => step.Tags.TryGetValue(tag, out var id) ? state.Get((EntityId)id) : null;
        string Name(TagKey tag) => GetEntityName(Entity(tag), header: false);
    }

    /// <summary>
    /// Null gives an empty text, and an entity that is no actor gives its bare id without
    /// highlighting. For actors the id follows the unit's name directly, which tells units of the
    /// same kind apart: "abc" with id 12 becomes "abc12".
    /// </summary>
    public static string GetEntityName(IEntity? entity, bool header)
    {
        if (entity?.IsActor() != true) return entity == null ? "" : $"{(int)entity.Id}";
        var name = $"{entity.GetUnitIdWithoutLevel()}{(int)entity.Id}";
        return header ? HighlightHeaderText(name) : HighlightText(name);
    }

    public static string HighlightHeaderText(string? text) => $"<size={HeaderHighlightSize}%>{text}</size>";
    public static string HighlightText(string? text) => $"<size={TextHighlightSize}%>{text}</size>";
    public static string HighlightText(int number) => HighlightText(number.ToString(CultureInfo.InvariantCulture));
}

/// <summary>An entry of the log for one use of an ability: the unit, the time and the effects.</summary>
public sealed class CombatActionElement : Behaviour
{
    private const float Width = 960, PortraitSize = 84, Edge = 14;

    /// <summary>The visible text without markup.</summary>
    private string _words = "";

    /// <summary>
    /// An empty search text is contained in every string, so clearing the search shows all entries
    /// again.
    /// </summary>
    public bool Contains(string words) => _words.Contains(words, StringComparison.OrdinalIgnoreCase);

    public void Init(CombatDataInterpreter interpreter, CombatAction action)
    {
        var isUnit = action.Caster.IsUnit();
        var card = Shape.New<Image>("Card", !isUnit ? "card" : action.Team == 0 ? "card.own" : "card.enemy", this).Stretch();
        if (isUnit) At(Shape.New<Image>("Portrait", "icon", card), Align.UpperLeft, Edge, -Edge, PortraitSize, PortraitSize).Sprite = KalnVisuals.UnitRoundPortraitSprite(action.Caster.GetVisualUnitId());
        var time = action.ReceivedTime.TimeOfDay;
        var clock = $"{time.Hours}:{time.Minutes}:{time.Seconds}";
        Text(clock, "caption", card, Align.UpperRight, -Edge, -Edge, 130, 34, Align.MiddleRight);
        // The headline stays first, even if it is empty, while steps without a text are filtered
        // out so that they leave no blank lines.
        List<string> lines = [interpreter.InterpretAction(action), .. action.CombatSteps.Select(interpreter.InterpretStep).Where(line => line != "")];
        var words = string.Join('\n', lines);
        // Without the markup, a search for "size" or "yellow" doesn't match the tags. The clock is
        // included, so entries can be found by their time, too.
        _words = $"{clock}\n{Regex.Replace(words, "<[^>]*>", "")}";
        // The text starts at 14 + 84 + 14 = 112, even without a portrait, so the texts of all
        // entries line up. Its width is 960 - 112 - 150 = 698, which keeps it clear of the clock.
        var x = Edge + PortraitSize + Edge;
        var text = Text(words, "caption", card, Align.UpperLeft, x, -Edge, Width - x - 150, 40, Align.UpperLeft);
        (text.Wrap, text.Color) = (true, Theme.Color("text"));
        // The height is measured at the width that the text really gets, so wrapped lines count.
        // The card is never lower than the portrait with its edges: a text of 40 gives 84 + 28 =
        // 112, one of 200 gives 228.
        var height = text.PreferredFor(words, Width - x - 150).Y;
        text.RectTransform.SizeDelta = new(Width - x - 150, height);
        this.Size(Width, MathF.Max(height, PortraitSize) + 2 * Edge);
    }
}

/// <summary>Lists all uses of abilities in the battle and can search them for a word.</summary>
public sealed class CombatLogScreen : Behaviour
{
    public const string DEFAULT_TEXT = "Currently no combat running...";

    internal InputField searchInputField = null!;
    internal RectTransform combatActionsContainer = null!;
    internal SceneObject? EmptyStateContainer;
    private readonly List<CombatActionElement> _elements = [];
    private IBattleCombatLogger? _combatLogger;
    private CombatDataInterpreter _combatDataInterpreter = null!;

    /// <summary>Lists the earlier uses, too.</summary>
    public void Init(IBattleCombatLogger combatLogger, IMatchState matchState)
    {
        // Drops the former logger and its entries first. Otherwise a second call would leave the
        // handler on the old logger and mix two battles in the list.
        UnregisterLogger();
        (_combatLogger, _combatDataInterpreter) = (combatLogger, new(matchState));
        combatLogger.NotifyAction += OnActionReceived;
        foreach (var action in combatLogger.GetActions()) OnActionReceived(action);
    }

    public void OnActionReceived(CombatAction action)
    {
        EmptyStateContainer!.SetActive(false);
        var element = Shape.New<RectTransform>("Action", "", combatActionsContainer).SceneObject.Add<CombatActionElement>();
        element.Init(_combatDataInterpreter, action);
        // A new entry obeys the search that is active when it arrives, as OnSearchChanged runs
        // only when the search text changes.
        element.SceneObject.SetActive(element.Contains(searchInputField.Text));
        _elements.Add(element);
    }

    public void OnSearchChanged(string value)
    {
        foreach (var element in _elements) element.SceneObject.SetActive(element.Contains(value));
    }

    /// <summary>
    /// Can be called repeatedly and before OnCreated, hence the null checks. The list is cleared
    /// along with the destroyed objects, so that a later search doesn't touch them.
    /// </summary>
    public void UnregisterLogger()
    {
        if (_combatLogger != null) _combatLogger.NotifyAction -= OnActionReceived;
        _combatLogger = null;
        _elements.ForEach(element => EngineObject.Destroy(element.SceneObject));
        _elements.Clear();
        EmptyStateContainer?.SetActive(true);
    }

    /// <summary>
    /// Without this the logger would keep a reference to the destroyed screen and go on calling it.
    /// </summary>
    protected override void OnDestroyed() => UnregisterLogger();

    protected override void OnCreated()
    {
        var panel = Shape.New<Image>("Panel", "panel", this).Stretch();
        panel.RaycastTarget = true;
        Text("Search:", "body", panel, Align.UpperLeft, 24, -24, 130, 88);
        searchInputField = At(Shape.New<InputField>("Search", "", panel), Align.UpperLeft, 160, -24, 700, 88);
        searchInputField.Changed.Add(OnSearchChanged);
        var close = At(Shape.New<Button>("Close", "button.close", panel), Align.UpperRight, -24, -24, 88, 88);
        Sign("close", "text", close, Align.MiddleCenter, 0, 0, 50);
        // Closing only switches the screen off. It stays subscribed, so actions that arrive
        // meanwhile are in the list when it is shown again.
        close.Clicked.Add(() => SceneObject.SetActive(false));
        EmptyStateContainer = Text(DEFAULT_TEXT, "body.center", panel, Align.MiddleCenter, 0, 0, 900, 60, Align.MiddleCenter).SceneObject;
        // The 136 leaves room for the search row: 24 above it, its height of 88 and 24 below.
        var scroll = Shape.New<ScrollRect>("Actions", "", panel).Stretch(24, 24, 24, 136);
        scroll.Edge = ScrollEdge.Clamped;
        // The content spans the width of the scroll area and is pinned to its top edge, so it
        // grows downwards as entries are added. Its height comes from FitContent, which is why its
        // own size starts at zero.
        combatActionsContainer = Shape.New<RectTransform>("Content", "", scroll);
        (combatActionsContainer.AnchorMin, combatActionsContainer.AnchorMax, combatActionsContainer.Pivot, combatActionsContainer.SizeDelta) = (new(0, 1), Vector2.One, new(0.5f, 1), default);
        combatActionsContainer.SceneObject.Add<VerticalLayout>().Spacing = 10;
        combatActionsContainer.SceneObject.Add<FitContent>().Height = true;
        scroll.Content = combatActionsContainer;
    }
}
