using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>Shows what an attack or a heal has changed on a unit: the values with their icons side by side, with an edge that keeps them readable over any figure. Only losses of the player's own units are red.</summary>
public sealed class DamageHud : PoolableFlyout
{
    private const string OfChange = "+#;-#;-0", OfHealth = "+#;-#;0";
    private const float Height = 38, IconSize = 28, EdgeOfIcon = 3.5f, AfterIcon = 6, Between = 8, Edge = 6, Apart = 14, WordLine = 33, SizeOfBlow = 28, LeastShare = 0.6f, WidthOfTile = 120;

    internal SceneObject HealthContainer = null!, ArmorContainer = null!, ShieldContainer = null!, BlockedDamageContainer = null!, EvadedDamageContainer = null!, BlowContainer = null!;
    internal TextLabel HealthText = null!, ArmorText = null!, ShieldText = null!;
    internal Image ArmorImage = null!;
    internal Localize BlowText = null!;
    private float _width, _share = 1;

    protected override float Width => _width;
    protected override float Size => Weight * _share * FigureScale(((RectTransform)Transform.Parent!).Rect.Height);
    protected override float LineHeight => (RectTransform.SizeDelta.Y + Apart) * Size * Rest;
    protected override float SizeAbove => 0.85f;
    protected override float AlphaAbove => 0.75f;

    /// <summary>The numbers of a unit stand in one column over its head, whatever is told of others.</summary>
    protected override bool YieldsTo(PoolableFlyout later) => later.IsNear(At);

    /// <summary>The factor for the size of the plate, which is larger for a stronger attack.</summary>
    internal float Weight = 1;

    /// <summary>Returns how far the unit has been thrown off its place; null once it has gone.</summary>
    internal Func<Vector3?>? Thrown { get; set; }

    /// <summary>The sum of what the unit has lost or gained.</summary>
    internal int Total { get; private set; }

    public static DamageHud Create(EngineObject parent)
    {
        var hud = Shape.New<RectTransform>("Damage", "", parent).Place(Align.LowerLeft, 0, 0).SceneObject.Add<DamageHud>();
        (hud.RectTransform.Pivot, hud.RectTransform.SizeDelta, hud.Group) = (new(0.5f, 0), new(1, Height), hud.SceneObject.Add<CanvasGroup>());
        hud.BlockedDamageContainer = Part("Blocked", null, "UI/BattleFlyout_Block", 21).Container;
        hud.EvadedDamageContainer = Part("Evaded", null, Pieces.TermOf(KalnLocalization.Flyouts.Missed), 34).Container;
        (hud.HealthContainer, hud.HealthText, _) = Part("Health", null, null, 50);
        (hud.ArmorContainer, hud.ArmorText, hud.ArmorImage) = Part("Armor", "armor", null, 40);
        (hud.ShieldContainer, hud.ShieldText, _) = Part("Shield", "shield", null, 40);
        // The word is drawn last, as the edge of the number would cover its foot.
        (hud.BlowContainer, var blow, _) = Part("Blow", null, null, SizeOfBlow);
        (blow.OutlineWidth, blow.Color, hud.BlowText) = (7, Engine.Views.Theme.Color("gold"), blow.SceneObject.Add<Localize>());
        return hud;

        (SceneObject Container, TextLabel Text, Image Icon) Part(string name, string? sign, string? term, float size)
        {
            var part = Pieces.At(Shape.New<RectTransform>(name, "", hud), Align.MiddleLeft, 0, 0, 100, Height);
            var icon = sign == null ? null! : Pieces.Sign(sign, name == "Armor" ? "gold" : "text", part, Align.MiddleLeft, 0, 0, IconSize);
            if (sign != null)
            {
                var edge = icon.SceneObject.Add<Outline>();
                (edge.Color, edge.Distance) = (Engine.Views.Theme.Color("ink"), new(EdgeOfIcon));
            }
            var text = Pieces.Text("", "number", part, Align.MiddleLeft, sign == null ? 0 : IconSize + AfterIcon, 0, 400, Height);
            (text.FontSize, text.MaxSize, text.OutlineWidth, text.OutlineColor) = (size, 0, 9, Engine.Views.Theme.Color("ink"));
            text.Color = Engine.Views.Theme.Color(name == "Armor" ? "gold" : "text");
            if (term != null) text.SceneObject.Add<Localize>().Term = term;
            return (part.SceneObject, text, icon);
        }
    }

    public void ShowDamage(int healthDamage, int armorDamage, DamageType armorType, int shieldDamage, bool wasBlocked, bool wasEvaded, bool wasWoundedBeforeHeal, bool isFriend = true)
    {
        SceneObject.SetActive(true);
        Total = Math.Abs(healthDamage) + Math.Abs(armorDamage) + Math.Abs(shieldDamage);
        HealthContainer.SetActive(healthDamage != 0 || wasWoundedBeforeHeal);
        ArmorContainer.SetActive(armorDamage != 0);
        ShieldContainer.SetActive(shieldDamage != 0);
        BlockedDamageContainer.SetActive(wasBlocked);
        EvadedDamageContainer.SetActive(wasEvaded);
        BlowContainer.SetActive(false);
        HealthText.Text = (-healthDamage).ToString(OfHealth);
        var isLoss = isFriend && healthDamage > 0;
        (HealthText.Color, HealthText.OutlineColor) = (Engine.Views.Theme.Color(healthDamage <= 0 ? "green" : isLoss ? "hurt" : "text"), Engine.Views.Theme.Color(isLoss ? "white" : "ink"));
        ArmorText.Text = (-armorDamage).ToString(OfChange);
        ArmorImage.Sprite = KalnVisuals.ArmorTypeSprite(armorType);
        ShieldText.Text = (-shieldDamage).ToString(OfChange);
        Arrange();
    }

    /// <summary>Whether the plate also names a special blow.</summary>
    internal bool TellsBlow => BlowContainer.ActiveSelf;

    /// <summary>Names the blow over its number, so that both are read as one.</summary>
    internal void Tell(Action<Localize> blow)
    {
        BlowContainer.SetActive(true);
        blow(BlowText);
        Arrange();
    }

    // A spare plate would keep the whole battle in memory.
    protected override void OnDisabled() => Thrown = null;

    protected override void OnFrame()
    {
        FollowUnit();
        base.OnFrame();
    }

    /// <summary>Keeps the number at a unit that is thrown. That of one who is gone stays where it is, and goes soon.</summary>
    internal void FollowUnit()
    {
        if (Thrown == null) return;
        if (Thrown() is { } away) Away = away;
        else Hurry();
    }

    /// <summary>Shrinks the plate to the distance between its unit and the next one, so that plates fit side by side and are no wider than a tile.</summary>
    internal void FitInto(UnitRoom room)
    {
        _share = 1;
        var place = OnScreen;
        _share = Math.Clamp(MathF.Min(room.Beside(place) / place.Width, WidthOfTile / (_width * Weight)), LeastShare, 1);
        Fit();
    }

    /// <summary>Places the visible values side by side, with the words above them, and sizes the plate for them.</summary>
    private void Arrange()
    {
        ReadOnlySpan<SceneObject> words = [BlowContainer, BlockedDamageContainer, EvadedDamageContainer], values = [HealthContainer, ArmorContainer, ShieldContainer];
        var (ofWords, ofValues) = (Measure(words), Measure(values));
        var (above, up) = ofWords > 0 && ofValues > 0 ? (WordLine, Edge / 2) : (0, 0);
        _width = MathF.Max(ofWords, ofValues) + 2 * Edge;
        RectTransform.SizeDelta = new(_width, Height + above);
        Place(words, (_width - ofWords) / 2, up + above / 2);
        Place(values, (_width - ofValues) / 2, up - above / 2);

        static float Measure(ReadOnlySpan<SceneObject> parts)
        {
            var width = -Between;
            foreach (var part in parts)
                if (part.ActiveSelf) width += Between + WidthOf(part);
            return MathF.Max(0, width);
        }

        static void Place(ReadOnlySpan<SceneObject> parts, float x, float y)
        {
            foreach (var part in parts)
            {
                if (!part.ActiveSelf) continue;
                part.Get<RectTransform>()!.AnchoredPosition = new(x, y);
                x += WidthOf(part) + Between;
            }
        }

        static float WidthOf(SceneObject part) => part.GetInChildren<TextLabel>()[0] is var text ? text.RectTransform.AnchoredPosition.X + text.PreferredSize.X : 0;
    }
}

/// <summary>Tells how much more drunk a unit has become.</summary>
public sealed class RefillHud : PoolableFlyout
{
    private const float SignSize = 52;

    internal Image DrunkImage = null!;
    internal Localize DrunkText = null!;

    protected override float Width => SignSize + Label.PreferredSize.X;

    public static RefillHud Create(EngineObject parent)
    {
        var hud = Shape.New<RectTransform>("Refill", "", parent).Place(Align.LowerLeft, 0, 0).SceneObject.Add<RefillHud>();
        (hud.RectTransform.Pivot, hud.RectTransform.SizeDelta, hud.Group) = (new(0.5f, 0), new(1, SignSize), hud.SceneObject.Add<CanvasGroup>());
        hud.DrunkImage = Pieces.Sign("help", "white", hud, Align.MiddleLeft, 0, 0, SignSize);
        hud.Label = Pieces.Text("", "number", hud, Align.MiddleLeft, SignSize, 0, 400, SignSize);
        (hud.Label.FontSize, hud.Label.MaxSize, hud.Label.OutlineWidth, hud.Label.OutlineColor) = (36, 0, 5, Engine.Views.Theme.Color("ink"));
        hud.DrunkText = hud.Text = hud.Label.SceneObject.Add<Localize>();
        hud.DrunkText.Term = "Traits/Drunk_Name";
        return hud;
    }

    public void Show(int drunkPctGained)
    {
        SceneObject.SetActive(drunkPctGained != 0);
        DrunkImage.Sprite = KalnVisuals.UnitTraitSprite(UnitTrait.Drunk);
        RectTransform.SizeDelta = new(Width, SignSize);
        Restart();
    }
}
