using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>The explanation of an object, which a tap or a resting mouse opens.</summary>
public sealed class Explanation : Behaviour
{
    [Setting] internal Action Show = static () => { };

    /// <summary>Whether a tap opens the explanation. Otherwise the tap does something else, with its own sound.</summary>
    [Setting] internal bool OpensByTap;

    /// <summary>Whether a finger that stays opens the explanation. It does not count as a tap then.</summary>
    [Setting] internal bool OpensByHold;

    /// <summary>Tells why a button can't be used now; null when it can.</summary>
    [Setting] internal Func<Action<Localize>?>? WhyNot;

    /// <summary>Whether a pointer position still belongs to what was explained; null when the whole object does.</summary>
    [Setting] internal Func<Vector2, bool>? IsAt;

    /// <summary>The time since which the object is visible.</summary>
    internal double Since { get; private set; }

    /// <returns>The explanation for a resting pointer. The reason why a button is disabled comes before those of the objects on it.</returns>
    internal static Explanation? Of(Component place) =>
        place.GetInParents<Button>()?.Get<Explanation>() is { } button && button.WhyNot?.Invoke() != null ? button : place.GetInParents<Explanation>();

    internal void ShowAtRest()
    {
        if (WhyNot?.Invoke() is { } why) this.Tooltips()?.ShowDescription(SceneObject, ArrowPosition.Down, text => why(text));
        else Show();
    }

    protected override void OnEnabled() => Since = Clock.RealNow;
}

public static class ExplanationExtensions
{
    /// <summary>The tooltip manager of the surrounding screen, for widgets that did not come from a pool and have none of their own.</summary>
    internal static ITooltipManager? Tooltips(this Component it)
    {
        for (var place = it.Transform; place != null; place = place.Parent)
            if (place.Get<IWidgetOwner>()?.TooltipManager is { } tooltips) return tooltips;
        return null;
    }

    /// <summary>The player whom the surrounding screen shows.</summary>
    internal static UserProgression? Player(this Component it) => (it.GetInParents<IWidgetOwner>(inactive: true)?.WidgetPool as WidgetPool)?.Menus?.Player;

    /// <summary>Lets a tap explain an object by a title and a text. Both are terms with the same parameters.</summary>
    /// <remarks>A later call replaces the explanation, so that pooled widgets can call it each time they are shown.</remarks>
    public static T Explain<T>(this T it, string title, string text = "", params (string Name, object? Value)[] parameters) where T : Component => it.Explain(rows =>
    {
        rows.AddTitle(label => label.Show(title, parameters));
        if (text != "") rows.AddSeparator().AddDescription(label => label.Show(text, parameters));
    });

    /// <inheritdoc cref="Explain{T}(T, string, string, ValueTuple{string, object}[])"/>
    /// <param name="write">Adds the rows of the tooltip when it is opened. If it adds none, no tooltip appears.</param>
    /// <param name="arrow">The edge of the tooltip that points to the object. Up when the tooltip should lie below it.</param>
    public static T Explain<T>(this T it, Action<DynamicTooltipDefinition> write, ArrowPosition arrow = ArrowPosition.Down) where T : Component => it.Explain(tooltips =>
    {
        DynamicTooltipDefinition rows = new();
        write(rows);
        if (!rows.IsEmpty) tooltips.ShowDynamicTooltip(it.SceneObject, arrow, rows, replaceExistingTooltip: true);
    });

    /// <inheritdoc cref="Explain{T}(T, string, string, ValueTuple{string, object}[])"/>
    /// <param name="write">Fills the labels, such as a method of <see cref="KalnLocalization.Tooltips"/>; null for no explanation.</param>
    /// <param name="arrow">The edge of the tooltip that points to the object. Up when the tooltip should lie below it.</param>
    public static T Explain<T>(this T it, ShowTitleDescriptionCallback? write, ArrowPosition arrow = ArrowPosition.Down) where T : Component =>
        it.Explain(tooltips => tooltips.ShowTitleDescription(it.SceneObject, arrow, write));

    /// <inheritdoc cref="Explain{T}(T, string, string, ValueTuple{string, object}[])"/>
    /// <param name="reward">Gets the reward that the object shows when the tooltip is opened; null for none.</param>
    public static T Explain<T>(this T it, UserProgression? player, Func<Reward?> reward) where T : Component => it.Explain(tooltips =>
    {
        if (reward() is { } what) RewardWidget.ShowTooltip(it.SceneObject, what, LootSource.Chest, null, tooltips, player);
    });

    /// <summary>Lets a tap explain a faction and its alliance, and tell which of the player's heroes belong to it.</summary>
    public static T ExplainPeople<T>(this T it, Func<string> factionId) where T : Component => it.Explain(rows =>
    {
        var people = factionId();
        rows.AddTitle(title => KalnLocalization.Units.FactionName(title, people)).AddSeparator().AddDescription(text => KalnLocalization.Units.FactionDescription(text, people))
            .AddSeparator().AddInfo(info => KalnLocalization.Units.FactionAllianceInfo(info, people)).AddOwnHeroes(it.Player()?.UnitProgression, people);
    });

    /// <summary>Removes the explanation, as the object shows something else from now on.</summary>
    public static T ExplainNothing<T>(this T it) where T : Component
    {
        if (it.Get<Explanation>() is { } explanation) explanation.Show = static () => { };
        return it;
    }

    private static T Explain<T>(this T it, Action<ITooltipManager> tell) where T : Component
    {
        var isNew = it.Get<Explanation>() == null;
        it.TellAtRest(() =>
        {
            if (it.Tooltips() is { } tooltips) tell(tooltips);
        });
        if (isNew && it.Get<Explanation>() is { } explanation)
        {
            explanation.OpensByTap = true;
            it.Tap(() => explanation.Show());
        }
        return it;
    }

    /// <summary>Names an icon or a number for a resting pointer. Taps go on to the surrounding button or row.</summary>
    /// <param name="text">The term for a further text; empty for none.</param>
    public static T NameAtRest<T>(this T it, string title, string text = "") where T : Component => it.NameAtRest(label => label.Show(title), text);

    /// <inheritdoc cref="NameAtRest{T}(T, string, string)"/>
    public static T NameAtRest<T>(this T it, Action<Localize> title, string text = "") where T : Component => it.NameAtRest(title, text == "" ? null : label => label.Show(text));

    /// <inheritdoc cref="NameAtRest{T}(T, string, string)"/>
    public static T NameAtRest<T>(this T it, Action<Localize> title, Action<Localize>? text) where T : Component
    {
        (it.Get<Graphic>() ?? it.SceneObject.Add<HitArea>()).RaycastTarget = true;
        return it.TellAtRest(() =>
        {
            var rows = new DynamicTooltipDefinition().AddTitle(title);
            if (text != null) rows.AddSeparator().AddDescription(text);
            it.Tooltips()?.ShowDynamicTooltip(it.SceneObject, ArrowPosition.Down, rows, replaceExistingTooltip: true);
        });
    }

    /// <summary>Lets a tap and a resting mouse open a tooltip, for objects that do nothing else.</summary>
    public static T Tell<T>(this T it, Action show) where T : Component => it.Tap(show).TellAtRest(show, opensByTap: true);

    /// <summary>Lets a resting mouse open a tooltip, for objects that do something else on a tap.</summary>
    /// <param name="show">Opens a tooltip for this object, or for one below or beside it.</param>
    /// <param name="opensByTap">Whether a tap opens it as well.</param>
    /// <param name="opensByHold">Whether a finger that stays opens it as well, and then does nothing else.</param>
    public static T TellAtRest<T>(this T it, Action show, bool opensByTap = false, bool opensByHold = false) where T : Component
    {
        var explanation = it.GetOrAddComponent<Explanation>();
        (explanation.Show, explanation.OpensByTap, explanation.OpensByHold) = (show, explanation.OpensByTap || opensByTap, explanation.OpensByHold || opensByHold);
        return it;
    }

    /// <summary>Tells a resting pointer why a button is grey, with the same text as a tap.</summary>
    /// <param name="why">Gets the reason; null while the button can be used.</param>
    public static T TellWhyNot<T>(this T it, Func<Action<Localize>?> why) where T : Component
    {
        it.GetOrAddComponent<Explanation>().WhyNot = why;
        return it;
    }

    /// <inheritdoc cref="TellWhyNot{T}(T, Func{Action{Localize}})"/>
    public static T TellWhyNot<T>(this T it, Func<string?> why) where T : Component => it.TellWhyNot(() => why() is { } term ? text => text.Show(term) : (Action<Localize>?)null);
}
