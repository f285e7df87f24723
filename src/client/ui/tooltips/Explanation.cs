using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient;

/// <summary>What a tap on something tells about it, and a mouse that rests there.</summary>
public sealed class Explanation : Behaviour
{
    [FromView] internal Action Show = static () => { };

    /// <summary>Otherwise a tap does something else, and sounds like it.</summary>
    [FromView] internal bool OpensByTap;

    /// <summary>A finger that stays reads it, and is no tap any more.</summary>
    [FromView] internal bool OpensByHold;

    /// <summary>Of a button: why it can't be used now.</summary>
    [FromView] internal Func<Action<Localize>?>? WhyNot;

    /// <summary>Whether a pointer there still means what it has asked for; the whole place without it.</summary>
    [FromView] internal Func<Vector2, bool>? IsAt;

    /// <summary>Since when it can be seen.</summary>
    internal double Since { get; private set; }

    /// <returns>What a pointer that rests there asks for. That a button can't be used counts more than the names of what lies on it.</returns>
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
    /// <summary>Widgets that nobody took from a pool know none, but whoever stands around them does.</summary>
    internal static ITooltipManager? Tooltips(this Component it)
    {
        for (var place = it.Transform; place != null; place = place.Parent)
            if (place.Get<IWidgetOwner>()?.TooltipManager is { } tooltips) return tooltips;
        return null;
    }

    /// <summary>A tap explains it: what it is, and what it is good for. Both are terms with the same parameters.</summary>
    /// <remarks>What is asked for later takes the place of what was before, so that pooled widgets can call it each time they are shown.</remarks>
    public static T Explain<T>(this T it, string title, string text = "", params (string Name, object? Value)[] parameters) where T : Component => it.Explain(rows =>
    {
        rows.AddTitle(label => label.Show(title, parameters));
        if (text != "") rows.AddSeparator().AddDescription(label => label.Show(text, parameters));
    });

    /// <inheritdoc cref="Explain{T}(T, string, string, ValueTuple{string, object}[])"/>
    /// <param name="write">Adds the rows when somebody taps, from what is shown by then; none for nothing to tell.</param>
    /// <param name="arrow">Up where more has to be seen above it than below.</param>
    public static T Explain<T>(this T it, Action<DynamicTooltipDefinition> write, ArrowPosition arrow = ArrowPosition.Down) where T : Component => it.Explain(tooltips =>
    {
        DynamicTooltipDefinition rows = new();
        write(rows);
        if (!rows.IsEmpty) tooltips.ShowDynamicTooltip(it.SceneObject, arrow, rows, replaceExistingTooltip: true);
    });

    /// <inheritdoc cref="Explain{T}(T, string, string, ValueTuple{string, object}[])"/>
    /// <param name="write">One of the pairs of <see cref="KalnLocalization.Tooltips"/>.</param>
    /// <param name="arrow">Up where more has to be seen above it than below.</param>
    public static T Explain<T>(this T it, ShowTitleDescriptionCallback? write, ArrowPosition arrow = ArrowPosition.Down) where T : Component =>
        it.Explain(tooltips => tooltips.ShowTitleDescription(it.SceneObject, arrow, write));

    /// <inheritdoc cref="Explain{T}(T, string, string, ValueTuple{string, object}[])"/>
    /// <param name="reward">What it is a picture of, or an amount; it may change, and there may be none.</param>
    public static T Explain<T>(this T it, UserProgression? player, Func<Reward?> reward) where T : Component => it.Explain(tooltips =>
    {
        if (reward() is { } what) RewardWidget.ShowTooltip(it.SceneObject, what, LootSource.Chest, null, tooltips, player);
    });

    /// <summary>What a people is like, and in which alliance it fights.</summary>
    public static T ExplainPeople<T>(this T it, Func<string> factionId) where T : Component => it.Explain(rows =>
    {
        var people = factionId();
        rows.AddTitle(title => KalnLocalization.Units.FactionName(title, people)).AddSeparator().AddDescription(text => KalnLocalization.Units.FactionDescription(text, people))
            .AddSeparator().AddInfo(info => KalnLocalization.Units.FactionAllianceInfo(info, people));
    });

    /// <summary>It shows something else from now on, about which there is no more to tell.</summary>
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

    /// <summary>A resting pointer reads what a sign or a number stands for. Taps go on to the button or row that it lies in.</summary>
    /// <param name="text">More about it, if there is more.</param>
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

    /// <summary>A tap does nothing but open a tooltip, and so does a mouse that rests there.</summary>
    public static T Tell<T>(this T it, Action show) where T : Component => it.Tap(show).TellAtRest(show, opensByTap: true);

    /// <summary>For what does something else when it is tapped.</summary>
    /// <param name="show">Opens a tooltip for the component's own object, or one below or beside it.</param>
    /// <param name="opensByTap">A tap opens it as well.</param>
    /// <param name="opensByHold">So does a finger that stays, which then does nothing else.</param>
    public static T TellAtRest<T>(this T it, Action show, bool opensByTap = false, bool opensByHold = false) where T : Component
    {
        var explanation = it.GetOrAddComponent<Explanation>();
        (explanation.Show, explanation.OpensByTap, explanation.OpensByHold) = (show, explanation.OpensByTap || opensByTap, explanation.OpensByHold || opensByHold);
        return it;
    }

    /// <summary>A grey button tells a resting pointer why it is grey, as it tells a tap.</summary>
    /// <param name="why">None while the button can be used.</param>
    public static T TellWhyNot<T>(this T it, Func<Action<Localize>?> why) where T : Component
    {
        it.GetOrAddComponent<Explanation>().WhyNot = why;
        return it;
    }

    /// <inheritdoc cref="TellWhyNot{T}(T, Func{Action{Localize}})"/>
    public static T TellWhyNot<T>(this T it, Func<string?> why) where T : Component => it.TellWhyNot(() => why() is { } term ? text => text.Show(term) : (Action<Localize>?)null);
}
