using System.Globalization;
using System.Text.RegularExpressions;
using Engine;

namespace KalnClient.Tests;

/// <summary>
/// What is seen only for a moment or in motion: what comes and goes, moves, turns, grows, fades, fills, counts or shines. Each thing is told by the values at which it
/// turns back, so that a film of many frames is a short line.
/// </summary>
/// <remarks>
/// Whatever hangs on something that moves or comes is told only where it moves by itself, and what changes at once not at all: that can be seen afterwards.
/// Times are tenths of seconds since the film began.
/// </remarks>
internal sealed partial class Film
{
    /// <summary>Nothing of it is seen itself, but what hangs on it is.</summary>
    public const string Unseen = "";

    /// <summary>Begins the name of what is kept at something else's place, and says nothing by its own.</summary>
    public const char Follows = '~';

    /// <summary>Begins the name of what is as wide as its words.</summary>
    public const char HoldsWords = '=';

    private const float Blink = 0.1f, Frame = 1 / 30f;
    private const int FramesOfLook = 3;

    private readonly Dictionary<SceneObject, Track> _tracks = [];
    private readonly List<Track> _all = [];
    private readonly Func<SceneObject, string?> _nameOf;
    private readonly float _start = Clock.RealNow;
    private readonly bool _isOfPage;
    private float _time;

    /// <param name="nameOf">What something is called in a battle; nothing for what is not told, with all that hangs on it. A page has no need of it.</param>
    public Film(Func<SceneObject, string?>? nameOf = null)
    {
        // Where all of a list is seen, its hint at more is there only until that is so.
        (_nameOf, _isOfPage) = (nameOf ?? (static it => Diary.IsUnrolled && it.Name == "GoesOn" ? null : NameOf(it)), nameOf == null);
        // Otherwise finding its place would be the first motion of whatever is new.
        if (_isOfPage) Canvas.LayoutAll();
        Look();
    }

    public static string NameOf(SceneObject it)
    {
        while (it is { Name: "", Transform.Parent: { } parent }) it = parent.SceneObject;
        return Diary.End(it.Name);
    }

    /// <summary>To be called after each frame.</summary>
    public void Look()
    {
        _time = Clock.RealNow - _start;
        foreach (var root in SceneObject.FindAll<Transform>())
            if (root.Parent == null) Look(root, null, isBone: false);
        foreach (var track in _tracks.Values) track.EndAt(_time);
    }

    /// <param name="isBone">Clips move it.</param>
    private void Look(Transform it, Track? above, bool isBone)
    {
        if (!it.SceneObject.ActiveSelf) return;
        if (!_tracks.TryGetValue(it.SceneObject, out var track) || track.Goes)
            _all.Add(_tracks[it.SceneObject] = track = new(_nameOf(it.SceneObject), it, above is { Name: Unseen } ? null : above, _time, isBone, _isOfPage));
        if (track.Name == null) return;
        track.Look(_time);
        isBone |= track.HasBones;
        for (var i = 0; i < it.ChildCount; i++) Look(it.Child(i), track, isBone);
    }

    /// <summary>Lets the time pass, and looks often enough for everything that a player notices.</summary>
    public Film Watch(World world, float seconds)
    {
        for (var (frames, time) = (1, 0f); time < seconds; time += Frame, frames++)
        {
            world.Step(Frame);
            if (frames % FramesOfLook == 0) Look();
        }
        return this;
    }

    /// <summary>Each page comes in like that, and what waits there breathes all the time.</summary>
    public static bool IsEntrance(string entry) => Entrance().IsMatch(entry);

    /// <param name="on">What lies below that screen was told when it was on top itself. Without it all is told.</param>
    public List<string> Tell(Screen? on = null)
    {
        List<(string Text, float From, float To)> all = [];
        foreach (var track in _all)
            if (!string.IsNullOrEmpty(track.Name) && (on == null || track.Screen == null || track.Screen == on) && track.Tell() is { Length: > 0 } text) all.Add((text, track.From, track.To));
        return [.. all.GroupBy(it => it.Text).Select(it => (Text: it.Key, Count: it.Count(), From: it.Min(one => one.From), To: it.Max(one => one.To))).OrderBy(it => Round(it.From)).ThenBy(it => it.Text, StringComparer.Ordinal)
            .Select(it => $"{Round(it.From)}-{Round(it.To)} {it.Text}{(it.Count > 1 ? $" ({it.Count} times)" : "")}")];
    }

    [GeneratedRegex(@"^\S+ [^,]+? (y ([-\d>]+|rises|falls))?(, )?(alpha [.\d>]+|size 1(\.0\d)?(>1(\.0\d)?)*)?( \(\d+ times\))?$")] private static partial Regex Entrance();

    private static int Round(float seconds) => (int)MathF.Round(seconds / Blink);

    /// <summary>One thing, as long as it is there.</summary>
    private sealed class Track
    {
        private readonly Transform _it;
        private readonly Track? _above;
        private readonly RectTransform? _rect;
        private readonly CanvasGroup? _group;
        private readonly Graphic? _graphic;
        private readonly Renderer? _renderer;
        private readonly Animator? _animator;
        private readonly List<Value> _values = [];
        private readonly List<(string Act, float Time)> _acts = [];
        private readonly Quaternion _turn;
        private readonly Vector3 _place;
        private readonly float _came, _scale;
        private readonly bool _isBone, _follows, _holdsWords, _isOfPage;
        private float _seen, _gone = -1;

        public Track(string? name, Transform it, Track? above, float came, bool isBone, bool isOfPage)
        {
            (Name, _it, _above, _came, _rect, _isBone, _isOfPage) = (name?.TrimStart(Follows, HoldsWords), it, above, came, it as RectTransform, isBone, isOfPage);
            Screen = above?.Screen as PageScreen ?? it.SceneObject.Get<Screen>() ?? above?.Screen;
            if (name == null) return;
            (_follows, _holdsWords) = (name.StartsWith(Follows), name.StartsWith(HoldsWords));
            // Its smallest moves shake all that is seen.
            _scale = it.SceneObject.Get<CameraTimelines>() != null ? 100 : 10;
            (_turn, _place, _animator) = (it.LocalRotation, Place, it.SceneObject.Get<Animator>());
            HasBones = _animator != null || it.SceneObject.Get<ClipPlayer>() != null && _rect == null;
            _renderer = it.SceneObject.Get<Renderer>();
            if (_renderer != null) _values.Add(new("shine", 0.1f));
            if (isBone) return;
            (_group, _graphic) = (it.SceneObject.Get<CanvasGroup>(), it.SceneObject.Get<Graphic>());
            _values.AddRange([new("x", 2), new("y", 2), new("z", 2), new("turn", 5), new("size", 0.05f), new("width", 4), new("height", 4)]);
            if (_group != null) _values.Add(new("alpha", 0.1f));
            if (_graphic != null) _values.AddRange([new("paint", 0.1f), new("light", 0.1f)]);
            if (_graphic is Image) _values.Add(new("full", 0.05f));
            if (_graphic is TextLabel) _values.Add(new("counts", 1));
        }

        public string? Name { get; }
        public Screen? Screen { get; }
        public bool HasBones { get; }
        public bool Goes => _gone >= 0;
        private bool IsNew => _came > 0;
        public float From => IsNew ? _came : Moving.Select(it => it.From).Concat(_acts.Skip(1).Select(it => it.Time)).DefaultIfEmpty(_gone).Min();
        public float To => Goes ? _gone : Moving.Select(it => _isOfPage && it.IsLaidOut ? it.Arrives : it.To).Concat(_acts.Skip(1).Select(it => it.Time)).DefaultIfEmpty(_came).Max();

        private IEnumerable<Value> Moving => _values.Where(it => it.IsMotion);
        private Vector3 Place => _rect is { } rect ? new(rect.AnchoredPosition, 0) : _it.LocalPosition * _scale;

        public void Look(float time)
        {
            _seen = time;
            var i = 0;
            if (_renderer != null) Add(_renderer.Block.Values.Sum(it => it switch { float number => number, Color color => color.R + color.G + color.B + color.A - 4, _ => 0 }));
            if (_animator is { Ready: true, Current.Clip.Name: var act } && (_acts.Count == 0 || _acts[^1].Act != act)) _acts.Add((act, time));
            if (_isBone) return;
            var place = _follows ? default : Place - _place;
            Add(place.X); Add(place.Y); Add(place.Z);
            Add(2 * MathF.Acos(Math.Clamp(MathF.Abs(Quaternion.Dot(_turn, _it.LocalRotation)), 0, 1)) * 180 / MathF.PI);
            Add(_follows ? 1 : _it.LocalScale.X);
            Add(_rect?.SizeDelta.X ?? 0); Add(_rect?.SizeDelta.Y ?? 0);
            if (_group != null) Add(_group.Alpha);
            if (_graphic == null) return;
            var color = _graphic.Color;
            Add(color.A);
            Add(color.R + color.G + color.B);
            if (_graphic is Image image) Add(image.FillAmount);
            if (_graphic is TextLabel label) Add(Number(label.Text));

            void Add(float value) => _values[i++].Add(value, time);
        }

        public void EndAt(float time)
        {
            if (_seen < time && !Goes) _gone = time;
        }

        public string Tell()
        {
            List<string> parts = [.. Moving.Select(it => it.Tell(_isOfPage, _holdsWords))];
            if (_acts.Count > 1) parts.Insert(0, string.Join('>', _acts.Select(it => it.Act)));
            // Whatever only appears or disappears can be seen afterwards; of what strikes somebody nothing may be left by then.
            if ((_isOfPage || _rect != null) && !(IsNew && Goes) && parts.Count == 0) return "";
            if (IsNew && _above is not { IsNew: true }) parts.Insert(0, "comes");
            if (Goes && _above is not { Goes: true }) parts.Add("goes");
            return parts.Count == 0 ? "" : $"{Name} {string.Join(", ", parts)}";
        }

        private static float Number(string text)
        {
            var number = 0f;
            foreach (var letter in text)
                if (char.IsAsciiDigit(letter)) number = number * 10 + letter - '0';
            return number;
        }
    }

    /// <summary>Only where it turns back counts.</summary>
    private sealed class Value(string name, float least)
    {
        private const int MostTurns = 5;
        private const float Slight = 0.25f, Far = 200, Nearly = 0.1f;

        private static readonly string[] _laidOut = ["x", "y", "z", "width", "height"];

        private readonly List<float> _turns = [];
        private readonly List<(float Value, float Time)> _way = [];
        private float _low, _high;
        private int _changes;

        public float From { get; private set; }
        public float To { get; private set; }
        public bool IsMotion => _changes > 1 && _high - _low >= least;
        public bool IsLaidOut => _laidOut.Contains(name) && MathF.Abs(_turns[^1] - _turns[0]) >= least;

        /// <summary>The last bit of a longer way takes longer.</summary>
        public float Arrives => _way.Find(it => MathF.Abs(_turns[^1] - it.Value) <= Nearly * MathF.Abs(_turns[^1] - _turns[0])).Time;

        public void Add(float value, float time)
        {
            if (_turns.Count == 0)
            {
                _turns.Add(value);
                (_low, _high) = (value, value);
                return;
            }
            var last = _turns[^1];
            if (MathF.Abs(value - last) < least / 4) return;
            if (_changes++ == 0) From = time;
            To = time;
            _way.Add((value, time));
            (_low, _high) = (MathF.Min(_low, value), MathF.Max(_high, value));
            if (_turns.Count > 1 && value > last == last > _turns[^2]) _turns[^1] = value;
            else _turns.Add(value);
        }

        /// <param name="isOfPage">There letters and gaps decide how far it is to another place, and how large something is.</param>
        /// <param name="holdsWords">How wide it is hangs on them.</param>
        public string Tell(bool isOfPage, bool holdsWords)
        {
            if (isOfPage && IsLaidOut) return $"{name} {(_turns[^1] > _turns[0] ? "rises" : "falls")}";
            // From far away, too.
            if (isOfPage && _laidOut.Contains(name) && _high - _low >= Far || holdsWords && name == "width") return $"{name} {string.Join('>', _turns.Zip(_turns.Skip(1), (from, to) => to > from ? "rises" : "falls"))}";
            return $"{name} {(_turns.Count > MostTurns ? $"{Short(_turns[0])}>{Short(_low)}~{Short(_high)}>{Short(_turns[^1])}" : string.Join('>', _turns.Select(Short)))}";
        }

        /// <summary>Small pulses need one more digit.</summary>
        private string Short(float value) => (Math.Round(value, least >= 1 ? 0 : _high - _low < Slight ? 2 : 1) + 0.0).ToString("0.##", CultureInfo.InvariantCulture);
    }
}
