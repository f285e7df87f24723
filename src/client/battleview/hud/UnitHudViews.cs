/*
 * Creates the objects of the small display over a unit and stores them in the fields of the
 * KalnUnitHud it is given. KalnUnitHudView.Build lays out the panel, bars, signs and damage
 * forecast, and takes the bars and their colours from UnitBarParts. The order of creation matters:
 * later siblings are drawn over earlier ones, and several steps reach into bars that must already
 * be filled. UnitBarParts nests each bar from a frame, stacked fills and a container for dividers,
 * either as a single bar or as a group of three sections.
 */
using Art;
using Engine;
using Engine.Views;
using DamageType = KalnBattle.DamageType;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>From top to bottom: the shield (pale), fixed armour, armour (amber) and health in the colour of the side. The part that an attack would take is white.</summary>
internal static class KalnUnitHudView
{
    public const float Height = 80;
    /// <summary>
    /// The bars are measured in whole pixels of 4/3 units: the health bar is 13.33 high and the
    /// thin ones 6.67.
    /// </summary>
    private const float FadeTime = 0.2f, GlowTime = 0.6f, Width = UnitBarParts.Width, PlateHeight = KalnUnitHud.PlateLine, HealthBar = 10 * UnitBarParts.Pixel, ThinBar = 5 * UnitBarParts.Pixel, SignSize = 26, RankSize = 15;

    public static void Build(KalnUnitHud it)
    {
        // This outer object carries the fade, while the place inside it has a group of its own.
        // The two opacities can thus be set without overwriting one another.
        var bars = it.healthAndArmorBarContainer = At(Shape.New<RectTransform>("Bars", "", it), Align.MiddleCenter, 0, 0, Width, Height);
        it.healthAndArmorCanvasGroup = bars.SceneObject.Add<CanvasGroup>();
        it._fade = bars.SceneObject.Add<ClipPlayer>();
        // Opacity follows the time in a straight line: 0 at the start, 0.5 after 0.1 s and 1 after
        // 0.2 s. The pose looks up the group on the animated object, so the group has to stay on
        // the same object as the player.
        it._fade.Clip = new("Fade", FadeTime) { Pose = static (transform, time) => transform.Get<CanvasGroup>()!.Alpha = time / FadeTime };
        var place = it.UnitHUDContainer = At(Shape.New<RectTransform>("Place", "", bars), Align.MiddleCenter, 0, 0, Width, 0);
        it.WayGroup = place.SceneObject.Add<CanvasGroup>();
        it.AboveHeadVerticalPosition = 176;

        // Created before the bars, so that it lies behind them.
        var panel = Panel("tile", place, Align.UpperCenter, 0, 62, Width + 24, 122);
        it.AboveHeadPanel = panel.SceneObject;
        it.shieldBar = UnitBarParts.Single("Shield", place, ThinBar);
        it.armorBar = UnitBarParts.Single("Armor", place, ThinBar);
        it.healthBar = UnitBarParts.Single("Health", place, HealthBar);
        it.groupUnitHealthBar = UnitBarParts.Group("SquadHealth", place, HealthBar);
        // This bar lies over the warning light that surrounds the others.
        it.fixedArmorBar = UnitBarParts.Single("FixedArmor", place, ThinBar);
        // Only the health sections get a lost part and a warning light; shield and armour have
        // neither. The loop needs filled bars, since it finds the place for the lost part through
        // the background image.
        foreach (var bar in (HealthBarWithPredictionSection[])[it.healthBar._bar, it.groupUnitHealthBar.FirstSection, it.groupUnitHealthBar.MiddleSection, it.groupUnitHealthBar.LastSection])
            (bar._lost, bar._alarm) = (UnitBarParts.Lost(bar._backgroundBar.Transform.Parent!), UnitBarParts.Alarm(bar));
        (it.ShieldSprite, it.ArmorSprite) = (it.shieldBar._bar._foregroundBar, it.armorBar._bar._foregroundBar);
        // Comes after the bars, so signs are drawn over them where they meet.
        it.SignRow = At(Shape.New<RectTransform>("Signs", "", place), Align.UpperCenter, 0, 0, Width, KalnUnitHud.SignSize);
        it.StateBadges = [State(), State()];
        (it.BossSign, it.LeaderSign) = (Rank("crown"), Rank("flag"));
        it.ThreatSign = Threat(it.SignRow);
        // The number is red like the marked tiles.
        (it.StrikersSign, it.strikersText) = Number("Strikers", "badge.red", KalnUnitHud.SignSize);
        (it.TurnsSign, it.shieldBar._remainingTurnsLabel) = Number("Turns", "badge.dark", KalnUnitHud.TurnsSize);
        // The badge lies in the row of signs, but the shield bar gets its container and label, so
        // both fields lead to the same object.
        it.shieldBar._remainingTurnsContainer = it.TurnsSign.Get<RectTransform>();
        // The shortest bar is 61.33 * 3 / 11 = 16.73 wide and the longest takes the full width.
        it.fixedArmorBar._minWidth = Width * 3 / 11;
        it.fixedArmorBar._maxWidth = Width;
        // Set once here, whereas the colours for normal armour are stored below, one per damage
        // type.
        it.fixedArmorBar._bar.SetForeGroundColor(Theme.Color("gold"));
        // Lies in the container of the dividers, which is the top layer of the bar, so the change
        // is drawn over the fill.
        it.fixedArmorBarBuff = UnitBarParts.Buff(it.fixedArmorBar._bar._segmentsContainer);
        // Added after the other parts of the bar, so the light covers them. The group bar and the
        // fixed armour have no such light.
        it.healthBarGlowTimeline = Glow(it.healthBar);
        it.armorBarGlowTimeline = Glow(it.armorBar);
        it.shieldBarGlowTimeline = Glow(it.shieldBar);

        (it.Player0HealthColor, it.Player1HealthColor) = (UnitBarParts.Health(false), UnitBarParts.Health(true));
        (it.PhysicalArmorColor, it.MagicalArmorColor, it.UniversalArmorColor) = (UnitBarParts.Armor(DamageType.Physical), UnitBarParts.Armor(DamageType.Magical), UnitBarParts.Armor(DamageType.Universal));
        it.ShieldColor = UnitBarParts.Shield;

        // The forecast has a background, because figures have all kinds of colours.
        var line = it.PredictionPlate = Panel("forecast", place, Align.UpperCenter, 0, PlateHeight + 3, Width, PlateHeight);
        // The signs and numbers of the forecast are children of this plate, so hiding it hides
        // them together.
        it.DamagePredictionContainer = line.SceneObject;
        // The parts of this line start at the same left edge, so they cover one another until they
        // are given their own offsets.
        it.StepSign = Sign("walk", "text", line, Align.MiddleLeft, 0, 0, SignSize).SceneObject;
        it.damageTypeIcon = Sign("sword", "text", line, Align.MiddleLeft, 0, 0, SignSize);
        (it.physicalDamageSprite, it.magicalDamageSprite) = (Theme.Icon("sword"), Theme.Icon("magic"));
        (it.helpSprite, it.weakenSprite, it.warningSprite) = (Theme.Icon("plus"), Theme.Icon("down"), Theme.Icon("warning"));
        it.damageText = Text("128", "number", line, Align.MiddleLeft, 0, 0, 90, PlateHeight + 12);
        it.damageText.MaxSize = 0;
        it.damageText.FontSize = KalnUnitHud.NumberSize;
        it.ShieldSign = Sign("shield", "cyan+40", line, Align.MiddleLeft, 0, 0, SignSize).SceneObject;
        it.shieldText = Text("90", "number", line, Align.MiddleLeft, 0, 0, 40, PlateHeight + 12).In("cyan+40");
        it.shieldText.MaxSize = 0;
        it.shieldText.FontSize = KalnUnitHud.ChanceSize;
        // The same icons are used in the panel of the attacking unit.
        it.CriticalSign = Sign("star", "gold+40", line, Align.MiddleLeft, 0, 0, SignSize - 4).SceneObject;
        it.BlockSign = Sign("castle", "gold+40", line, Align.MiddleLeft, 0, 0, SignSize - 4).SceneObject;
        it.chanceText = Text("40%", "number", line, Align.MiddleLeft, 0, 0, 40, PlateHeight + 12).In("gold+40");
        it.chanceText.MaxSize = 0;
        it.chanceText.FontSize = KalnUnitHud.ChanceSize;
        it.FireSign = Sign("fire", "gold+40", line, Align.MiddleLeft, 0, 0, SignSize).SceneObject;
        it.GuaranteedKillIndicator = Skull("Kill", line);
        // The same icon appears over a unit that has died by an overkill.
        var overkill = At(Shape.New<RectTransform>("Overkill", "", line), Align.MiddleLeft, 0, 0, 2 * SignSize - 2, SignSize);
        // The pair is 2 * 26 - 2 = 50 wide: the skull takes 26 on the left and the broken sign 22
        // on the right, with 2 between them.
        Skull("Skull", overkill);
        var broken = Sign("broken", "text", overkill, Align.MiddleRight, 0, 0, SignSize - 4);
        // A configured picture replaces the icon and is tinted white, which leaves its own colours
        // unchanged. Without a configuration or picture the icon stays.
        if (KalnVisuals.Configuration?.OverkillSprite is { } own) (broken.Sprite, broken.Color) = (own, Color.White);
        it.GuaranteedOverkillIndicator = overkill.SceneObject;
        it.RiseSign = Sign("up", "text", line, Align.MiddleLeft, 0, 0, SignSize).SceneObject;

        (SceneObject Sign, TextLabel Text) Number(string name, string ground, float size)
        {
            // The number is a child of its badge, so switching the returned object on or off
            // affects both.
            var sign = Panel(ground, it.SignRow, Align.MiddleCenter, 0, 0, size, size);
            var text = Text("", "number.center", sign, Align.MiddleCenter, 0, 1, 36, 44, Align.MiddleCenter);
            (text.MaxSize, text.FontSize, sign.SceneObject.Name) = (0, size, name);
            return (sign.SceneObject, text);
        }

        // A flag without a ground of its own would seem to be carried by the unit in front.
        SceneObject Rank(string icon)
        {
            var rank = Panel("badge.dark", it.SignRow, Align.MiddleCenter, 0, 0, KalnUnitHud.SignSize, KalnUnitHud.SignSize);
            Sign(icon, "gold", rank, Align.MiddleCenter, 0, 0, RankSize);
            rank.SceneObject.Name = icon;
            return rank.SceneObject;
        }

        Image State()
        {
            var badge = At(Shape.New<Image>("State", "", it.SignRow), Align.MiddleCenter, 0, 0, KalnUnitHud.SignSize, KalnUnitHud.SignSize);
            // Hidden from the start, so an unused badge never appears as an empty image.
            badge.SceneObject.SetActive(false);
            return badge;
        }

        static SceneObject Skull(string name, Component parent)
        {
            var skull = At(Shape.New<Image>(name, "", parent), Align.MiddleLeft, 0, 0, SignSize, SignSize);
            skull.Sprite = SoftArt.Get("skull");
            return skull.SceneObject;
        }

        // These last statements still belong to Build and run after the forecast has been made;
        // the local functions above them run only when called.
        it._unitEffectsContainer = At(Shape.New<RectTransform>("Effects", "", it.SignRow), Align.MiddleCenter, 0, 0, KalnUnitHud.SignSize, KalnUnitHud.SignSize);
        it._unitEffectIconTemplate = it.WidgetPool.GetTemplate<KalnUnitInfoBarUnitEffectIcon>(KalnUnitHud.SignSize, KalnUnitHud.SignSize);
    }

    private static SceneObject Threat(Component parent)
    {
        var threat = At(Shape.New<Image>("Threat", "", parent), Align.MiddleCenter, 0, 0, KalnUnitHud.DangerSize, KalnUnitHud.DangerSize);
        threat.Sprite = IconArt.Danger();
        threat.Breathe(0.1f);
        return threat.SceneObject;
    }

    /// <summary>Lights up the whole bar and lets the light fade.</summary>
    private static TimelinePlayer Glow(HealthBarWithPrediction bar)
    {
        // Starts fully transparent, so the bar looks normal until the timeline is played.
        var light = Shape.New<Image>("Glow", "bar.fill.pale", bar._bar).Stretch();
        light.Color = Color.White with { A = 0 };
        GlowTrack track = new();
        var player = bar.SceneObject.Add<TimelinePlayer>();
        player.Timeline = new() { Duration = GlowTime };
        player.Timeline.Tracks.Add(track);
        // The track itself is the key of the binding. The player hands the image back to Evaluate,
        // so the track needs no reference to its bar.
        player.SetBinding(track, light);
        return player;
    }

    private sealed class GlowTrack : Track
    {
        public override void Evaluate(TimelinePlayer player, object? binding, double time)
        {
            // Opacity falls evenly from 0.9 at the start to 0.45 at 0.3 s and 0 at 0.6 s. A
            // binding that isn't an image is skipped.
            if (binding is Image light) light.Color = Color.White with { A = 0.9f * (1 - (float)(time / player.Duration)) };
        }
    }
}

/// <summary>The parts of the bars.</summary>
internal static class UnitBarParts
{
    /// <summary>The size of a pixel in a window of the usual size. All parts are as large as several whole ones.</summary>
    public const float Pixel = 4 / 3f;
    /// <summary>
    /// 46 pixels make 61.33 units. The sections, highlights and limits of the bars are derived from
    /// this.
    /// </summary>
    public const float Width = 46 * Pixel;
    /// <summary>
    /// The warning light reaches 3.4 beyond the bar and the frame covers the inner 1.33 of that, so
    /// a ring of about 2.07 stays visible.
    /// </summary>
    private const float Rim = Pixel, Edge = Pixel, Divider = Pixel, AlarmRim = 3.4f;

    public static Color NearDeath => Theme.Color("gold").Mix(Theme.Color("enemy"), 0.2f);
    public static Color Shield => Theme.Color("cyan").Mix(Color.White, 0.6f);

    /// <summary>The colour of a cage, which belongs to neither side.</summary>
    public static Color Cage => Theme.Color("gold+20");

    /// <summary>The colour of a side, but lighter than its tiles, on which the bars lie.</summary>
    public static Color Health(bool isEnemy) => Theme.Color(isEnemy ? "enemy+30" : "own+52");
    /// <summary>
    /// Physical damage has no case of its own: it gets gold through the default, as would a type
    /// added later.
    /// </summary>
    public static Color Armor(DamageType type) => Theme.Color(type switch { DamageType.Magical => "violet+25", DamageType.Universal => "green+10", _ => "gold" });

    /// <summary>
    /// Fill has to run before the bar is returned, because it sets the fields that Build reads
    /// right away.
    /// </summary>
    public static HealthBarWithPrediction Single(string name, EngineObject parent, float height)
    {
        var bar = Shape.New<HealthBarWithPrediction>(name, "", parent).Place(Align.UpperCenter, 0, 0);
        Fill(bar, height);
        return bar;
    }

    public static GroupHealthBarWithPrediction Group(string name, EngineObject parent, float height)
    {
        var bar = Shape.New<GroupHealthBarWithPrediction>(name, "", parent).Place(Align.UpperCenter, 0, 0);
        Fill(bar, height);
        return bar;
    }

    /// <summary>The lost part behind the remaining one. Without it nearly empty bars would look black.</summary>
    public static Image Lost(EngineObject inside)
    {
        var lost = Shape.New<Image>("Lost", "bar.fill.pale", inside).Stretch();
        // Called when the fills already exist, so the image would otherwise be the top one and
        // cover them.
        lost.Transform.SiblingIndex = 0;
        return lost;
    }

    /// <summary>The light around the bar of a unit that is nearly dead.</summary>
    public static Image Alarm(EngineObject bar)
    {
        // Negative insets make the light larger than the bar. It is moved to the back, so only the
        // part beyond the frame shows.
        var light = Shape.New<Image>("Alarm", "bar.fill.pale", bar).Stretch(-AlarmRim, -AlarmRim, -AlarmRim, -AlarmRim);
        light.Transform.SiblingIndex = 0;
        light.SceneObject.Add<AlarmLight>();
        // Off until a unit is nearly dead, as the light would otherwise surround healthy units
        // too.
        light.SceneObject.SetActive(false);
        return light;
    }

    /// <summary>The colour of the lost part. It is so dark that it is told from the tile below as well as from what is left, but still tells the side of a unit that is nearly dead.</summary>
    public static Color LostOf(Color side) => side.Mix(Theme.Color("ink"), 0.78f);

    public static HealthBarBuff Buff(EngineObject parent)
    {
        var buff = Shape.New<HealthBarBuff>("Buff", "", parent).Stretch();
        Fill(buff);
        return buff;
    }

    public static void Fill(HealthBarWithPrediction it, float height)
    {
        it.RectTransform.SizeDelta = new(Width, height);
        // This container hangs at the left and the bar stretches with it, so a new width moves the
        // right end only.
        it._barContainer = At(Shape.New<RectTransform>("Length", "", it), Align.MiddleLeft, 0, 0, Width, height);
        it._bar = Shape.New<HealthBarWithPredictionSection>("Bar", "", it._barContainer).Stretch();
        Fill(it._bar);
        // The strip fits between the rims, 61.33 - 2.67 = 58.67 wide, and is a fifth of the
        // height: two pixels on the health bar and one on a thin bar. Fill for the section has to
        // come first, since it creates the container used here.
        var shine = At(Shape.New<Image>("Highlight", "", it._bar._segmentsContainer.Transform.Parent!), Align.UpperLeft, 0, 0, Width - Rim * 2, height / 5);
        // The highlight was added last and would cover the dividers, so their container goes back
        // to the end.
        it._bar._segmentsContainer.Transform.SiblingIndex = int.MaxValue;
        (shine.Sprite, shine.Color, shine.KeepAspect) = (Sprite.White, Color.White with { A = 0.35f }, false);
        // The strip has a fixed width and doesn't stretch with the bar, so it has to be resized
        // through this field whenever the length changes.
        it._highlightContainer = shine.RectTransform;
        // Belongs to the bar rather than to the dividers' container, so emptying that container
        // leaves the template alone.
        it._segmentTemplate = Segment(it);
    }

    public static void Fill(GroupHealthBarWithPrediction it, float height)
    {
        it.RectTransform.SizeDelta = new(Width, height);
        it._sectionsContainer = Shape.New<RectTransform>("Members", "", it).Stretch();
        (it.FirstSection, it.MiddleSection, it.LastSection) = (Section("First"), Section("Middle"), Section("Last"));
        it._segmentTemplate = Segment(it);

        HealthBarWithPredictionSection Section(string name)
        {
            var section = Shape.New<HealthBarWithPredictionSection>(name, "", it._sectionsContainer).Place(Align.MiddleLeft, 0, 0);
            // Three sections of 20.44 fill the usual width. They start at the same place, and
            // their final widths and offsets depend on the number of members.
            section.RectTransform.SizeDelta = new(Width / 3, height);
            Fill(section);
            // The light on top makes the short sections as bright as the bars of single units.
            var shine = Shape.New<Image>("Highlight", "", section._foregroundBar).Stretch();
            (shine.RectTransform.AnchorMin, shine.Sprite, shine.Color, shine.KeepAspect) = (new(0, 0.6f), Sprite.White, Color.White with { A = 0.35f }, false);
            return section;
        }
    }

    public static void Fill(HealthBarWithPredictionSection it)
    {
        // The frame reaches one pixel beyond the bar and the contents begin one pixel inside it,
        // so 2.67 of it is visible on each side.
        Shape.New<Image>("Rim", "bar", it).Stretch(-Edge, -Edge, -Edge, -Edge);
        var inside = Shape.New<RectTransform>("Inside", "", it).Stretch(Rim, Rim, Rim, Rim);
        (it._backgroundBar, it._middleBar, it._foregroundBar) = (Part("Lost"), Part("Uncertain"), Part("Left"));
        // Made after the three fills, so dividers lie on top. The fills are stacked from back to
        // front as lost, uncertain and left, and a shorter front one uncovers those behind it.
        it._segmentsContainer = Shape.New<RectTransform>("Segments", "", inside).Stretch();

        Image Part(string name) => Shape.New<Image>(name, "bar.fill.unit", inside).Stretch();
    }

    public static void Fill(HealthBarBuff it)
    {
        (it._positiveBuffImage, it._negativeBuffImage) = (Part("More", "green+20"), Part("Less", "enemy-30"));

        Image Part(string name, string color)
        {
            // Both images fill the same area with the negative one in front, so their extents have
            // to be set before they can be told apart.
            var part = Shape.New<Image>(name, "bar.fill.pale", it).Stretch();
            part.Color = Theme.Color(color);
            return part;
        }
    }

    private static HealthBarSegment Segment(EngineObject parent)
    {
        var line = Shape.New<Image>("Divider", "", parent);
        (line.Sprite, line.Color, line.KeepAspect) = (Sprite.White, Theme.Color("ink").WithAlpha(0.07f), false);
        // Lines as high as the bar would make its colour dull.
        (line.RectTransform.AnchorMin, line.RectTransform.AnchorMax, line.RectTransform.Pivot) = (default, new(0, 0.3f), new(0, 0.5f));
        (line.RectTransform.AnchoredPosition, line.RectTransform.SizeDelta) = (default, new(Divider, 0));
        // The template itself stays hidden, so a divider made from it has to be switched on. Its
        // height comes from the anchors, the lower 30% of its parent, and only its width of one
        // pixel is fixed.
        line.SceneObject.SetActive(false);
        return line.SceneObject.Add<HealthBarSegment>();
    }
}
