/*
 * Builds three gallery pages that play battle art over and over, so that it can be looked at
 * without a battle. The effect and state pages give their base a list of captions, each paired
 * with a function that makes its model; the flash page lays out its own tiles when it is opened.
 * Effects end, so a small Again behaviour on each model or tile counts down and makes a new one as
 * its child. State signs last, so they are made once and need no timer. Elements, looks and
 * rarities come from simple sums on an index, so a given cell gets the same choice each time.
 */
using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Shows each kind of effect in each element, again and again.</summary>
internal sealed class EffectPage : ModelPage
{
    public override string Name => "effects";
    public override int Order => 30;
    protected override int Columns => 3;
    protected override Vector2 Cell => new(6.4f, 6.9f);
    protected override float Pitch => 40;
    protected override float Foot => 0.35f;
    protected override SceneObject? Place() => TileArt.Get("desert", "Plain", 0, 0);

    /// <summary>
    /// Each of the ten rounds lists all kinds once, and the kind's index times three shifts the
    /// element, so that neighbours differ. In round 5 the kind at index 4 gets (5 + 12) % 10 = 7.
    /// Over the ten rounds a kind meets each number from 0 to 9 once.
    /// </summary>
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models =>
        [.. from element in Enumerable.Range(0, 10) from kind in EffectArt.Kinds.Select((k, i) => (Name: k, Index: i))
            let e = (Element)((element + kind.Index * 3) % 10)
            select ($"{char.ToUpperInvariant(kind.Name[0])}{kind.Name[1..]} · {e}", (Func<SceneObject>)(() => Again.Make(kind.Name, e)))];

    /// <summary>Plays an effect every other second.</summary>
    private sealed class Again : Behaviour
    {
        private const float Every = 1.9f;

        private string _kind = "";
        private Element _element;
        /// <summary>
        /// Starts at zero, so the first frame already plays an effect.
        /// </summary>
        private float _left;
        /// <summary>
        /// The figure that is hit. It is made at the first effect that needs one and then kept,
        /// while the effects on it are made anew.
        /// </summary>
        private SceneObject? _victim;

        public static SceneObject Make(string kind, Element element)
        {
            var again = new SceneObject($"{kind} {element}").Add<Again>();
            (again._kind, again._element) = (kind, element);
            return again.SceneObject;
        }

        protected override void OnFrame()
        {
            if ((_left -= Clock.Delta) > 0) return;
            // The time by which the count fell below zero is dropped, so a slow frame delays the
            // later effects a little but never causes two at once.
            _left = Every;
            // These four kinds are shown without a figure. For the others the null check keeps a
            // second figure from being put on top of the first.
            if (_victim == null && _kind is not ("trail" or "beam" or "ring" or "flow"))
            {
                // The element's number alone picks the look. As 5 leaves 1 when divided by 4, the
                // faction's index equals the weapon's number: element 6 gives 30 % 4 = 2 and 6 % 4
                // = 2. Faction.All needs at least four entries for this.
                _victim = PlanPage.Facing(new UnitLook($"effect {(int)_element % 4}", Faction.All[(int)_element * 5 % 4], Plan.Fighter, (Weapon)((int)_element % 4), Element.Steel, (int)_element % 4));
                _victim.Transform.SetParent(Transform, false);
            }
            var effect = EffectArt.Get(_kind, _element);
            effect.Transform.SetParent(Transform, false);
            if (_kind is "beam") (effect.Transform.LocalPosition, effect.Transform.LocalAngles) = (new(-2.3f, 1.4f, 0), new(0, 90, 0));
            // The shift to -2.3 and the stretch of 4.6 belong together: with the quarter turn, a
            // length of one along z reaches from -2.3 to 2.3 across the cell. Change both if the
            // width changes.
            if (_kind is "flow") (effect.Transform.LocalPosition, effect.Transform.LocalAngles, effect.Transform.LocalScale) = (new(-2.3f, 0, 0), new(0, 90, 0), new(1, 1, 4.6f));
            if (_kind is "trail") { effect.Transform.LocalPosition = new(-2.3f, 0.7f, 0); effect.Add<Fly>(); }
        }

        /// <summary>
        /// Carries the trail in an arc, as a trail can be seen only while its object moves.
        /// </summary>
        private sealed class Fly : Behaviour
        {
            private float _time;
            /// <summary>
            /// The pattern "is var t" matches any value; it only gives the new time a name inside
            /// the expression, so the default is never used. Time runs at 1.7 a second, so the
            /// flight takes about 0.6 seconds. At t = 0.5 the place is x = 0, y = 2.4; from t = 1
            /// on it rests at x = 2.3, y = 0.7.
            /// </summary>
            protected override void OnFrame() => Transform.LocalPosition = (_time += Clock.Delta * 1.7f) is var t ? new(MathF.Min(t, 1) * 4.6f - 2.3f, 0.7f + 1.7f * MathF.Sin(MathF.Min(t, 1) * MathF.PI), 0) : default;
        }
    }
}

/// <summary>Shows the signs of states that last on units.</summary>
internal sealed class StatePage : ModelPage
{
    private const float BadgeSize = 0.74f;

    public override string Name => "states";
    public override int Order => 31;
    protected override int Columns => 5;
    protected override Vector2 Cell => new(5.0f, 6.3f);
    protected override float Pitch => 48;
    protected override float Foot => 0.35f;
    protected override SceneObject? Place() => TileArt.Get("desert", "Plain", 0, 0);

    protected override IReadOnlyList<(string, Func<SceneObject>)> Models =>
        [.. from state in Enum.GetValues<State>() select (state.ToString(), (Func<SceneObject>)(() => Make(state)))];

    /// <summary>
    /// Puts a figure and the sign of its state under one holder, so that the page can handle both
    /// as a single model.
    /// </summary>
    private static SceneObject Make(State state)
    {
        var body = PlanPage.Facing(new UnitLook($"state {(int)state % 4}", Faction.All[(int)state * 5 % 4], Plan.Fighter, (Weapon)((int)state % 4), Element.Steel, (int)state % 4));
        SceneObject holder = new($"{state}");
        body.Transform.SetParent(holder.Transform, false);
        var sign = StateArt.Get(state, StateArt.ElementOf(state));
        sign.Transform.SetParent(holder.Transform, false);
        sign.SetActive(true);
        // In a battle this picture stands at the bars.
        if (sign.Get<StateSign>()!.Badge is { } picture)
        {
            // The badge is a particle system that gives out one particle: a burst of 1, no rate
            // and no speed. Its life is StateSign.Stays, and start and end have the same size and
            // colour, so the picture stands still and does not fade.
            var badge = new SceneObject("Badge").Add<ParticleSystem>();
            badge.Transform.SetParent(holder.Transform, false);
            badge.Transform.LocalPosition = new(0, 0, -1.5f);
            (badge.SharedMaterial, badge.Burst, badge.Rate, badge.Duration, badge.Life) = (EffectPictures.Of(picture), 1, default, 0.05f, (StateSign.Stays, StateSign.Stays));
            (badge.Size, badge.Speed, badge.Shape, badge.Color, badge.Ahead) = ((BadgeSize, BadgeSize), default, new(), (Color.White, Color.White), 3);
        }
        return holder;
    }
}

/// <summary>Shows effects among the graphics of the interface: rewards, upgrades, warnings.</summary>
internal sealed class FlashPage : GalleryPage
{
    public override string Name => "flashes";
    public override int Order => 32;

    public override void Open(GallerySheet sheet)
    {
        const float high = 380;
        sheet.Ground();
        // At least one column and one row are kept, even on a very small sheet; otherwise the
        // division by columns below would fail. A width of 1400 gives 4 columns.
        var columns = Math.Max(1, (int)(sheet.Size.X / 340));
        var i = 0;
        foreach (var kind in sheet.Take(EffectArt.Kinds.Except(["trail", "beam", "flyer"]).ToArray(), columns * Math.Max(1, (int)(sheet.Size.Y / high))))
        {
            // The choice follows the place on the sheet, not the kind. Steps of 3 go through all
            // ten elements before one comes again, and the rarity repeats after five: i = 7 gives
            // element 1 and "rare".
            var (element, rarity) = ((Element)(i * 3 % 10), ((string[])["common", "uncommon", "rare", "epic", "legendary"])[i % 5]);
            // The remainder gives the column and the whole division the row. With 4 columns, i = 5
            // stands at x = 344 + 72 = 416 and y = -380 - 70 = -450.
            var tile = Shape.New<Image>(kind, $"tile.{rarity}", sheet.Body).Place(Align.UpperLeft, i % columns * 344 + 72, -(i / columns) * high - 70);
            tile.RectTransform.SizeDelta = new(190, 190);
            Shape.New<Image>("Icon", "icon", tile).Stretch(22, 22, 22, 22).Sprite = IconArt.Get("item", $"{rarity} {element} {kind}");
            var label = Shape.New<TextLabel>("Name", "caption.center", tile).Place(Align.LowerCenter, 0, -56);
            (label.Text, label.RectTransform.SizeDelta) = ($"{char.ToUpperInvariant(kind[0])}{kind[1..]} · {element}", new(330, 40));
            var again = tile.SceneObject.Add<Again>();
            (again.Kind, again.Element) = (kind, element);
            i++;
        }
    }

    /// <summary>
    /// Plays an effect on its tile at once and then again after each 1.9 seconds. Kind and Element
    /// have to be set right after it is added, before its first frame.
    /// </summary>
    private sealed class Again : Behaviour
    {
        internal string Kind = "";
        internal Element Element;
        private float _left;

        protected override void OnFrame()
        {
            if ((_left -= Clock.Delta) > 0) return;
            _left = 1.9f;
            EffectArt.OnCanvas(Kind, Element, 240).Transform.SetParent(Transform, false);
        }
    }
}
