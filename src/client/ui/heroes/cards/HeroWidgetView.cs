/*
 * Creates the scene objects of a HeroWidget once and hands them over through the widget's fields,
 * where they can be changed for each unit. Build makes the parts from back to front: later
 * siblings are drawn over earlier ones, so the order of its statements is part of the layout.
 * Parts that only some cards need are switched off at its end. No unit is read while building; the
 * rank's name is looked up only when the pointer rests on its plate.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The layout of a unit's card: a portrait in the colour of its rarity, with name, power, level and stars, and marks on its corners.</summary>
internal static class HeroWidgetView
{
    /// <summary>
    /// Many widths follow Width, but heights and offsets are mostly plain numbers, so a new Height
    /// means adjusting those too.
    /// </summary>
    internal const float Width = 196, Height = 244;
    /// <summary>The height of the stars, which is greater above a health bar.</summary>
    internal const float StarsAt = -150, StarsAboveBar = -132;
    /// <summary>
    /// Offsets from the card's top, so the value nearer to zero is higher: WoundAboveNumbers lifts
    /// the sign by 30. Build uses WoundAt.
    /// </summary>
    internal const float WoundAt = -34, WoundAboveNumbers = -4;
    private const int MaxStars = 5;

    /// <summary>
    /// Call it once per widget, as each call adds a new button and a new set of parts.
    /// </summary>
    public static void Build(HeroWidget it)
    {
        var button = it.SceneObject.Add<Button>();
        (button.Target = it.SceneObject.Add<HitArea>()).RaycastTarget = true;
        // Bound to the widget, not to a unit, as the same card shows other entries later.
        button.Clicked.Add(it.HandleOnTapped);
        it.Size(Width, Height);
        it.Background = Shape.New<Image>("Background", "tile.common", it).Stretch();
        // The light lies behind the card, so that only the surroundings are lit.
        it.LegendaryFrameEffect = Parts.Light("legendary/40", it, Align.MiddleCenter, 0, 0, Width * 1.3f, Height * 1.2f).SceneObject;
        // The light was created after the background and would cover it without this move. At
        // 254.8 by 292.8 it reaches 29.4 beyond each side of the card.
        it.LegendaryFrameEffect.Transform.SiblingIndex = 0;
        it.Image = At(Shape.New<Image>("Face", "icon", it), Align.UpperCenter, 0, -5, Width - 10, 176);
        it.Image.KeepAspect = false;
        // Created after the portrait but before stars and name, so it darkens only what lies
        // beneath it.
        it.Shade = Shape.New<Image>("Shade", "scrim", it).Stretch(4, 4, 4, 4).SceneObject;
        it.Shade.Get<Image>()!.Color = Theme.Color("night/35");
        var stars = it.StarRow = At(Shape.New<RectTransform>("Stars", "", it), Align.UpperCenter, 0, StarsAt, 150, 30);
        // The stars have a dark rim, as they would be lost on golden armour.
        it.StarRims = [.. Enumerable.Range(0, MaxStars).Select(_ => Sign("star", "night", stars, Align.MiddleCenter, 0, 0, HeroWidget.StarSize + 12))];
        // Made after the rims to lie on them; a rim is 12 larger, which leaves 6 visible around
        // each star. All of them start at the row's middle.
        it.Stars = [.. Enumerable.Range(0, MaxStars).Select(_ => Sign("star", "gold", stars, Align.MiddleCenter, 0, 0, HeroWidget.StarSize))];
        it.NameText = Text("", "body.center", it, Align.LowerCenter, 0, 31, Width - 12, 36, Align.MiddleCenter);
        it.NameText.Color = Theme.Color("text");
        // Long names become smaller.
        (it.NameText.MinSize, it.NameText.MaxSize) = (12, it.NameText.FontSize);
        it.PowerText = Text("", "number", it, Align.LowerCenter, 30, 3, 100, 34);
        Sign("power", "gold", it.PowerText.NameAtRest("UI/Unit_Power"), Align.MiddleLeft, -36, 0, 28).RaycastTarget = true;
        it.PowerText.Color = Theme.Color("gold");
        // This bar takes the same strip at the bottom as the power, so the two would overlap if
        // both were visible.
        var growth = Panel("bar", it, Align.LowerCenter, 0, 7, Width - 22, 27);
        (it.UnlockProgressBar, it.ProgressBarImage) = (growth.SceneObject, Shape.New<Image>("Fill", "bar.fill", growth).Stretch(2, 2, 2, 2));
        it.ProgressText = Parts.Rim(Text("", "caption.center", growth, Align.MiddleCenter, 0, 1, Width - 26, 30, Align.MiddleCenter));
        it.ProgressText.Color = Theme.Color("text");
        it.LockedVisuals = Sign("lock", "text", it, Align.UpperCenter, 0, -56, 60).SceneObject;
        it.ShardsDisplayAmountText = Parts.Rim(Text("", "number.center", it, Align.UpperCenter, 0, -106, Width - 12, 36, Align.MiddleCenter));
        var level = Panel("plate", it, Align.UpperRight, -2, 0, 62, 56).NameAtRest("UI/Sign_Level");
        (it.LevelContainer, it.LevelText) = (level.SceneObject, Text("", "number.center", level, Align.MiddleCenter, 0, 0, 56, 42, Align.MiddleCenter));
        // The callback reads the unit at the moment of resting, because none is set yet during
        // Build. Without a unit it falls back to rank 0.
        var rank = Panel("plate", it, Align.UpperRight, -2, -54, 50, 46).NameAtRest(title => title.Show(KalnLocalization.Units.RankNameTerm(it.UnitModel?.GetRank() ?? 0)));
        it.RankIcon = Sign("medal", "gold", rank, Align.MiddleCenter, 0, 0, 32);
        // The bar for the future health lies behind that for the present one.
        var health = Panel("bar", it, Align.LowerCenter, 0, 65, Width - 16, 14);
        it.HealthPreviewFill = Shape.New<Image>("HealthPreview", "bar.fill", health).Stretch(2, 2, 2, 2);
        // Both fills are children of the panel: hiding HealthBar hides both, hiding
        // HealthPreviewBar only the preview.
        it.HealthFill = Shape.New<Image>("Health", "bar.fill.green", health).Stretch(2, 2, 2, 2);
        (it.HealthBar, it.HealthPreviewBar) = (health.SceneObject, it.HealthPreviewFill.SceneObject);
        it.HealthText = Parts.Rim(Text("", "caption.center", it, Align.LowerCenter, 0, 112, Width - 12, 32, Align.MiddleCenter)).In("text");
        // Ends at 6 + 122 = 128, just before the level's plate, which starts at 196 - 2 - 62 =
        // 132.
        it.DebugInfoId = Parts.Rim(Text("", "caption", it, Align.UpperLeft, 6, -4, Width - 74, 28, Align.MiddleLeft)).In("gold");
        (it.DebugInfoId.MinSize, it.DebugInfoId.MaxSize) = (10, it.DebugInfoId.FontSize);
        it.MowEnhancementContainer = At(Shape.New<RectTransform>("Enhancements", "", it), Align.UpperLeft, 8, -60, 30, 116);
        it.MowEnhancementContainer.SceneObject.Add<VerticalLayout>();

        it.DeadVisuals = Sign("wound", "enemy+30", it, Align.UpperCenter, 0, WoundAt, 100).SceneObject;
        // The marks at -2, -54 and -106 form a column: each plate is 45 high, which leaves gaps of
        // 7. Several marks share the top place, where a later one covers an earlier one.
        it.SpecialEventMarker = Mark("crown", "gold", "UI/Sign_EventHero", Align.UpperLeft, 2, -2);
        it.SpecialCampaignMarker = Mark("star", "gold", "UI/Sign_MustFight", Align.UpperLeft, 2, -2);
        it.GuildWarsMarker = Mark("down", "cyan", "UI/Sign_Capped", Align.UpperLeft, 2, -54);
        it.BorrowedMarker = Mark("hands", "violet+45", "UI/BattleEndScreen_Borrowed", Align.UpperLeft, 2, -106);
        it.MachineOfWarMarker = Mark("engine", "text", "UI/Sign_Machine", Align.UpperLeft, 2, -2, 46);
        it.MaxedOutEffect = Mark("crown", "gold", "UI/Sign_MaxedOut", Align.UpperRight, -2, -102);
        Parts.Light("gold/60", it.MaxedOutEffect.Transform, Align.MiddleCenter, 0, 0, 100, 100).Transform.SiblingIndex = 0;
        it.RemoveMarker = Mark("check", "green", null, Align.UpperLeft, 2, -2, 56);
        // The frame of a selected card is not gold, as that is the colour of legendary units.
        it.SelectionMarkerImage = Shape.New<Image>("Selection", "frame.chosen", it).Stretch(-4, -4, -4, -4);
        (it.SelectionMarker, it.SelectionDefaultColor) = (it.SelectionMarkerImage.SceneObject, it.SelectionMarkerImage.Color);
        it.TooltipAnchor = Shape.New<RectTransform>("TooltipAnchor", "", it).Stretch().SceneObject;
        // Whatever is missing from this list is visible from the start. The preview is listed
        // besides its bar, so that showing the bar does not reveal it.
        foreach (var hidden in (SceneObject[])[it.Shade, it.HealthBar, it.HealthPreviewBar, it.HealthText.SceneObject, it.DeadVisuals, it.SpecialEventMarker, it.SpecialCampaignMarker, it.GuildWarsMarker,
            it.BorrowedMarker, it.RemoveMarker, it.SelectionMarker,
            it.UnlockProgressBar, it.LockedVisuals, it.LegendaryFrameEffect, it.MaxedOutEffect, it.MachineOfWarMarker, it.ShardsDisplayAmountText.SceneObject, it.DebugInfoId.SceneObject])
            hidden.SetActive(false);

        // Returns the plate's object, so that one switch shows or hides plate and sign together. A
        // size of 50 gives a plate of 50 by 45 with a sign of 30.
        SceneObject Mark(string sign, string color, string? name, Align corner, float x, float y, float size = 50)
        {
            var mark = Panel("plate", it, corner, x, y, size, size * 0.9f);
            Sign(sign, color, mark, Align.MiddleCenter, 0, 0, size * 0.6f);
            if (name != null) mark.NameAtRest(name);
            return mark.SceneObject;
        }
    }
}
