/*
 * Gathers methods marked with tap, change and signal attributes through reflection, then ties them
 * to controls, clips and timelines. Listen must have seen a component before anything is made for
 * it, since the other methods work only from the two private collections it fills. Signals flow
 * through Take into MakeClip and MakeTimeline, and Take marks them as heard, so MakeMissingPlayers
 * has to come after the players that fields name. Taps and changes flow through ControlName and
 * Find into Bind, which computes arguments once and leaves closures on the controls' signals.
 * Lists must be filled before MissingControls and Bind, because Find looks there first.
 */
using System.Reflection;

namespace Engine.Views;

/// <summary>Connects taps, changes and signals to the methods that are marked for them. Copies of the view keep the connections.</summary>
internal sealed class Handlers
{
    /// <summary>
    /// Without DeclaredOnly, inherited public and protected methods are found too, but private
    /// methods of base classes are not.
    /// </summary>
    private const BindingFlags Any = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    private sealed record Signalled(string Player, float At, MethodInfo Method, object? Argument, Component Owner)
    {
        /// <summary>
        /// Set by Take once some clip or timeline has picked the signal up; MakeMissingPlayers
        /// makes players only for the rest.
        /// </summary>
        public bool Heard { get; set; }
    }

    /// <summary>
    /// A null Control means that the name is worked out from the method; an empty one means the
    /// view itself. A method with several marks has one entry for each.
    /// </summary>
    private readonly List<(Component Owner, MethodInfo Method, string? Control, object? Argument, bool Cheat, bool Change)> _controls = [];
    private readonly List<Signalled> _signals = [];

    /// <summary>The entries of the view's lists, by the name of the list.</summary>
    public readonly Dictionary<string, List<object>> Lists = new(StringComparer.OrdinalIgnoreCase);

    public Handlers(Component it) => Listen(it);

    /// <summary>
    /// Each entry keeps its owner, so several components can share one instance. Calling this twice
    /// for the same component would enter its methods twice.
    /// </summary>
    public void Listen(Component owner)
    {
        foreach (var method in owner.GetType().GetMethods(Any))
        {
            foreach (var tap in method.GetCustomAttributes<OnTapAttribute>(true))
                _controls.Add((owner, method, tap.Control, tap.Argument, tap.Cheat, false));
            foreach (var change in method.GetCustomAttributes<OnChangeAttribute>(true))
                _controls.Add((owner, method, change.Control, null, false, true));
            foreach (var signal in method.GetCustomAttributes<OnSignalAttribute>(true))
                _signals.Add(new(signal.Player, signal.At, method, signal.Argument, owner));
        }
    }

    // Players

    public Clip MakeClip(string name, SceneObject own)
    {
        var heard = Take(name);
        // The clip lasts until its latest signal. With no signals, or with all of them at 0, it
        // gets 0.3 instead, so the length is never zero.
        var clip = new Clip(name, heard.Count > 0 && heard.Max(s => s.At) is > 0 and var last ? last : 0.3f);
        foreach (var s in heard)
            clip.Events.Add((s.At, s.Method.Name, s.Argument));
        // Signals at both the start and a later time are taken as a show and hide animation, which
        // then fades the view. Signals at only one end leave the clip without a pose.
        if (heard.Exists(s => s.At == 0) && heard.Exists(s => s.At > 0))
        {
            // A view is shown by playing its animation and hidden by playing it backwards; both ends call the marked methods.
            if (own.Get<CanvasGroup>() is null)
                own.Add<CanvasGroup>();
            // Above zero here, because a signal after 0 exists, so the division below is sound.
            // With signals at 0 and 0.5, time 0.25 gives an alpha of 0.5.
            float length = clip.Length;
            clip.Pose = (t, time) =>
            {
                if (t.SceneObject.OwnGroup is { } group)
                    group.Alpha = Math.Clamp(time / length, 0, 1);
            };
        }
        return clip;
    }

    public Timeline MakeTimeline(string name, TimelinePlayer? player)
    {
        var heard = Take(name);
        // Lasts at least 0.5, also when no signal belongs to this name; a later signal extends it,
        // so a marker at 2 gives a duration of 2.
        var timeline = new Timeline { Name = name, Duration = Math.Max(0.5f, heard.Count > 0 ? heard.Max(s => s.At) : 0) };
        // One track per owner: a marker holds only a method's name, and the binding of its track
        // tells which component to call it on. Without a player the tracks stay unbound.
        foreach (var owner in heard.GroupBy(s => s.Owner))
        {
            var track = new SoundTrack { Name = "Signals" };
            foreach (var s in owner)
                track.Markers.Add(new CallMarker(s.Method.Name, s.Argument) { Time = s.At });
            timeline.Tracks.Add(track);
            player?.SetBinding(track, owner.Key);
        }
        return timeline;
    }

    /// <summary>Makes an animation graph with one state and one trigger for each name that the class uses.</summary>
    public AnimGraph MakeGraph(Type type, SceneObject own)
    {
        var graph = new AnimGraph { Name = type.Name };
        // Walks up the base classes because private static fields are not reported for derived
        // types; DeclaredOnly keeps a field from being read twice. The walk ends at the first
        // class of the engine's own assembly.
        for (Type? t = type; t is not null && t.Assembly != typeof(Handlers).Assembly; t = t.BaseType)
            foreach (var field in t.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly).Where(f => f.FieldType == typeof(string)))
                if (field.GetValue(null) is string { Length: > 0 } name)
                {
                    // Tested first, so a field whose name holds both "Trigger" and "State" becomes
                    // a trigger.
                    if (field.Name.Contains("Trigger", StringComparison.OrdinalIgnoreCase))
                        graph.Parameters.Add(new(name, ParameterKind.Trigger));
                    else if (field.Name.Contains("State", StringComparison.OrdinalIgnoreCase) || field.Name.Contains("Animation", StringComparison.OrdinalIgnoreCase))
                        graph.States.Add(new(name, MakeClip(name, own)));
                }
        if (graph.States.Count == 0)
            graph.States.Add(new("Idle", new Clip("Idle", 0.3f)));
        return graph;
    }

    /// <summary>Adds players for signals whose player no field names.</summary>
    public void MakeMissingPlayers(SceneObject own)
    {
        // MakeTimeline marks all signals of the same player as heard, so several signals with one
        // player name lead to a single player. Run earlier, this would also make players for names
        // that fields are about to claim.
        foreach (var s in _signals)
            if (!s.Heard)
            {
                var player = own.Add<TimelinePlayer>();
                player.Timeline = MakeTimeline(s.Player, player);
            }
    }

    /// <summary>The signals of a player. When the player belongs to a list, each entry gets all of the list's signals, with its index as the argument.</summary>
    private List<Signalled> Take(string name)
    {
        // For "Reward3" this is "Reward", which matches signals marked for "Rewards" once
        // Names.One has cut the plural. A name without digits stays equal to the list name and can
        // match only directly.
        string list = name.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9');
        var result = new List<Signalled>();
        foreach (var s in _signals)
        {
            bool one = Names.Same(s.Player, name);
            if (!one && !(list != name && Names.Same(Names.One(s.Player), list)))
                continue;
            // Set on the stored entry, not on the copy that may be made below, since
            // MakeMissingPlayers reads the stored ones.
            s.Heard = true;
            bool wantsPlace = !one && s.Argument is null && s.Method.GetParameters() is [{ ParameterType: var type }] && type == typeof(int);
            // Entries are numbered from 1 but indexes start at 0: "Reward3" passes 2. The copy
            // leaves the stored argument null, so the next entry of the list gets its own index.
            result.Add(wantsPlace ? s with { Argument = int.Parse(name.AsSpan(list.Length)) - 1 } : s);
        }
        return result;
    }

    // Controls

    /// <summary>The names of buttons that tap methods expect and that no field has made.</summary>
    public List<string> MissingControls(SceneObject own)
    {
        var missing = new List<string>();
        // Change methods are left out, and so are empty names, which stand for the view itself.
        foreach (var c in _controls)
            if (!c.Change && ControlName(c.Control, c.Method) is { Length: > 0 } name && Find(c.Owner, own, name).Count == 0)
            {
                // HandleOnClaimTapped yields "Claim" and asks for "ClaimButton"; Find also tries
                // the name with "Button" added, so Bind will reach the new control. Names given in
                // a mark are kept as written.
                if (c.Control is null && !name.EndsWith("Button", StringComparison.Ordinal))
                    name += "Button";
                if (!missing.Contains(name))
                    missing.Add(name);
            }
        return missing;
    }

    public void Bind(SceneObject own)
    {
        foreach (var (owner, method, control, argument, cheat, change) in _controls)
        {
            string name = ControlName(control, method);
            // A control that is not found gives an empty list, and the method is then simply not
            // bound.
            var found = name.Length == 0 ? [own] : Find(owner, own, name);
            for (int i = 0; i < found.Count; i++)
            {
                var parameters = method.GetParameters();
                var arguments = new object?[parameters.Length];
                // Only the first parameter can take the constant of the mark. The index i lets one
                // method tell the entries of a list apart.
                for (int p = 0; p < arguments.Length; p++)
                    arguments[p] = Argument(parameters[p], p == 0 ? argument : null, owner, found[i], i);
                // Without a constant, the control's new value takes the place of the first
                // argument at each change. Buttons send no value, so they always use the arguments
                // computed here.
                bool live = argument is null && parameters.Length > 0;
                if (change)
                    BindChange(found[i], owner, method, arguments);
                else if (found[i].Get<Toggle>() is { } toggle)
                    BindTo(toggle.Changed, owner, method, arguments, live);
                else
                    BindTo(ButtonOf(found[i]).Clicked, owner, method, arguments);
                if (cheat && !Templates.Cheats)
                    found[i].SetActive(false);
            }
        }
    }

    /// <summary>
    /// The first kind found wins, in the order written: a control with both a slider and a scroll
    /// view below it listens to the slider alone. With none of these kinds nothing is bound.
    /// </summary>
    private static void BindChange(SceneObject control, Component owner, MethodInfo method, object?[] arguments)
    {
        if (control.GetInChildren<Toggle>(true) is [var toggle, ..])
            BindTo(toggle.Changed, owner, method, arguments, true);
        else if (control.GetInChildren<Slider>(true) is [var slider, ..])
            BindTo(slider.Changed, owner, method, arguments, true);
        else if (control.GetInChildren<Dropdown>(true) is [var choice, ..])
            BindTo(choice.Changed, owner, method, arguments, true);
        else if (control.GetInChildren<InputField>(true) is [var field, ..])
            BindTo(field.Changed, owner, method, arguments, true);
        else if (control.GetInChildren<ScrollRect>(true) is [var scroll, ..])
            BindTo(scroll.Changed, owner, method, arguments, true);
    }

    private static void BindTo(Signal signal, Component owner, MethodInfo method, object?[] arguments) => signal.Bind(() => Call(owner, method, arguments));

    private static void BindTo<V>(Signal<V> signal, Component owner, MethodInfo method, object?[] arguments, bool live) => signal.Bind(value =>
    {
        // A value that can't be fitted to the first parameter falls back to the arguments computed
        // in Bind. The call gets a new array, so those stay unchanged for later calls.
        if (live && arguments.Length > 0 && Fit(value, method.GetParameters()[0].ParameterType) is { } now)
            Call(owner, method, [now, .. arguments[1..]]);
        else
            Call(owner, method, arguments);
    });

    private static void Call(Component owner, MethodInfo method, object?[] arguments)
    {
        if (owner != null)
            method.Invoke(owner, BindingFlags.DoNotWrapExceptions, null, arguments, null);
    }

    /// <summary>The argument for a marked method: the constant of its mark; otherwise for an object the anchor or control, and for a number the index in the list.</summary>
    private object? Argument(ParameterInfo parameter, object? constant, Component owner, SceneObject control, int place)
    {
        var type = parameter.ParameterType;
        // A constant that does not fit becomes null and does not fall through to the cases below;
        // Invoke turns null into the default value for a value type.
        if (constant is not null)
            return Fit(constant, type);
        if (type == typeof(SceneObject) || typeof(Component).IsAssignableFrom(type))
        {
            // Other components are looked for on the control and below it first, then upwards, so
            // an entry's own component is preferred to one around it.
            if (type != typeof(SceneObject) && !typeof(Transform).IsAssignableFrom(type))
                return control.GetInChildren<Component>(true).FirstOrDefault(type.IsInstanceOfType) ?? Above(type, control.Transform.Parent);
            var target = AnchorFor(owner, control) ?? control;
            return type == typeof(SceneObject) ? target : target.Transform;
        }
        if (type == typeof(bool))
            return true;
        // Comes before the declared default, so a parameter such as "int count = 5" still receives
        // the index.
        if (Fit(place, type) is { } number)
            return number;
        return parameter.HasDefaultValue ? parameter.DefaultValue : type.IsValueType ? Activator.CreateInstance(type) : type == typeof(string) ? "" : null;
    }

    private static Component? Above(Type type, Transform? from)
    {
        for (var t = from; t is not null; t = t.Parent)
            if (t.SceneObject.Components.Find(type.IsInstanceOfType) is { } found)
                return found;
        return null;
    }

    private static SceneObject? AnchorFor(Component owner, SceneObject control)
    {
        // A field _claimTooltipAnchor serves the control ClaimButton, as both stems come down to
        // "claim" when case is ignored. The first match ends the search; if its value is null, the
        // caller uses the control itself.
        foreach (var field in ViewBuilder.MarkedFields(owner.GetType()))
            if (Names.IsAnchor(Names.Of(field)) && Names.Same(Names.Stem(Names.Of(field)), Names.Stem(control.Name)))
                return field.GetValue(owner) switch { SceneObject o => o, Component c => c.SceneObject, _ => null };
        return null;
    }

    /// <summary>
    /// Null means that the value does not fit. Strings are never converted, and nothing is
    /// converted to bool or char. Otherwise numbers are rounded, so 2.6 becomes 3 for an int, true
    /// becomes 1, and a number outside the target's range throws.
    /// </summary>
    private static object? Fit(object? value, Type type)
    {
        if (value is null || type.IsInstanceOfType(value))
            return value;
        // Convert.ChangeType can't convert to nullable types, so the type inside is used.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type.IsEnum && value is int number)
            return Enum.ToObject(type, number);
        return value is IConvertible and not string && type.IsPrimitive && type != typeof(bool) && type != typeof(char)
            ? Convert.ChangeType(value, type, System.Globalization.CultureInfo.InvariantCulture)
            : null;
    }

    /// <summary>The control that a method is for, by its name: HandleOnClaimButtonTapped belongs to ClaimButton, HandleOnClicked to the view itself.</summary>
    private static string ControlName(string? control, MethodInfo method)
    {
        if (control is not null)
            return control;
        string name = method.Name;
        // Longer beginnings stand before the shorter ones they contain: with "Handle" first,
        // HandleOnClaimTapped would keep its "On". Only one beginning is cut.
        foreach (string start in (string[])["HandleOn", "Handle", "Button_", "On"])
            if (name.StartsWith(start, StringComparison.Ordinal))
            {
                name = name[start.Length..];
                break;
            }
        // A name that consists only of an ending becomes empty, which Bind takes as the view:
        // OnTap is cut to "Tap" and then to nothing.
        foreach (string end in (string[])["Tapped", "Pressed", "Clicked", "Tap", "Click"])
            if (name.EndsWith(end, StringComparison.Ordinal))
                return name[..^end.Length];
        return name;
    }

    private List<SceneObject> Find(Component owner, SceneObject own, string name)
    {
        // A list name wins over fields and objects, even when the list is empty. Entries without
        // an object are dropped, so indexes count only those that remain.
        if (Lists.TryGetValue(name, out var list))
            return [.. list.Select(Object).OfType<SceneObject>()];
        // The exact name is tried on fields and then on the objects below the view before "Button"
        // is added, so an exact object is preferred to a field with the longer name.
        foreach (string full in (string[])[name, name + "Button"])
        {
            foreach (var field in ViewBuilder.MarkedFields(owner.GetType()))
                if (Names.Same(field.Name, full) && Object(field.GetValue(owner)) is { } there)
                    return [there];
            // The search starts at the view's own object, which must not pass as a control of
            // itself.
            if (Names.Find(own.Transform, full) is { } found && found != own)
                return [found];
        }
        return [];
    }

    private static SceneObject? Object(object? value) => value as SceneObject ?? (value as Component)?.SceneObject;

    /// <summary>The button on an object or below it. Where there is none, one is added.</summary>
    private static Button ButtonOf(SceneObject control)
    {
        if (control.GetInChildren<Button>(true) is [var known, ..])
            return known;
        var button = control.Add<Button>();
        // The button needs a graphic that takes touches. An existing one may have that turned off,
        // as Shape.Text does for labels, so it is turned on below.
        button.Target = control.OwnGraphic ?? control.Add<HitArea>();
        button.Target.RaycastTarget = true;
        return button;
    }
}
