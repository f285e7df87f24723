using System.Globalization;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The targets of links in texts. A link consists of such a name, a colon and an argument.</summary>
public enum ClickableTextType
{
    unknown = 0,

    /// <summary>A web address or the name of a <see cref="UrlTarget"/>.</summary>
    url = 1,

    /// <summary>The term of a text to show.</summary>
    tooltip = 2,
    trait_tooltip = 3, uniteffect_tooltip = 4, damageprofile_tooltip = 5, alliance_tooltip = 6,

    /// <summary>A unit that the ability summons: 0 for the first, 1 for the second.</summary>
    ability_summon_tooltip = 7,
    ability_tooltip = 8,
}

/// <summary>Makes the links in a label work by taps and for a resting mouse. Other taps go to what lies below the text, and so does one that closes an explanation.</summary>
public sealed class ClickableTextLinks : Graphic, IPointerClick
{
    /// <summary>The distance in pixels within which a tap hits a link, as words are lower than a finger is wide.</summary>
    private const float Around = 14;

    private TextLabel _text = null!;
    private DynamicTooltip? _currentTooltip;
    private int _currentLinkIndex = -1;

    /// <summary>The camera through which the text was last hit.</summary>
    private Camera? _camera;

    /// <summary>The ability that the text describes. Its values are used for the things that the text names.</summary>
    public StatefulAbilityConfiguration? CurrentAbilityConfig { get; private set; }

    /// <summary>Opens web addresses; null for the browser.</summary>
    public Action<string>? OnUrlClicked { private get; set; }

    /// <summary>Gets another explanation for a link by its id; null for the usual one.</summary>
    internal Func<string, DynamicTooltipDefinition>? Instead { private get; set; }

    /// <summary>The edge of the explanation that points to the link.</summary>
    internal ArrowPosition Arrow { private get; set; } = ArrowPosition.Down;

    /// <summary>Makes the links of a label work, also those of later texts.</summary>
    public static ClickableTextLinks On(TextLabel label, StatefulAbilityConfiguration? currentAbilityConfig = null)
    {
        foreach (var child in label.Transform)
        {
            if (child.SceneObject.Get<ClickableTextLinks>() is not { } known) continue;
            known.CurrentAbilityConfig = currentAbilityConfig;
            return known;
        }
        var links = Shape.New<ClickableTextLinks>("Links", "", label).Stretch();
        (links._text, links.CurrentAbilityConfig, links.RaycastTarget) = (label, currentAbilityConfig, true);
        links.TellAtRest(links.TellWordBelowPointer);
        links.Get<Explanation>()!.IsAt = at => links.LinkAt(at, links._camera) == links._currentLinkIndex;
        return links;
    }

    /// <summary>The text of a link to an explanation.</summary>
    public static string Mark(ClickableTextType type, string argument, string words) =>
        $"<style={(type == ClickableTextType.ability_tooltip ? "KEY" : "Trait")}><link={type}:{argument}>{words}</link></style>";

    public bool HasAny => _text.Links.Count > 0;

    public override bool Raycast(Vector2 screen, Camera? camera) => LinkAt(screen, _camera = camera) >= 0;

    public void OnPointerClick(PointerEvent e)
    {
        var index = LinkAt(e.Position, e.Camera);
        if (index < 0 || GetInParents<IWidgetOwner>(inactive: true)?.TooltipManager is not { } tooltips) return;
        if (_currentLinkIndex == index && _currentTooltip != null)
        {
            tooltips.HideCurrentTooltips(untilExcluding: GetInParents<DynamicTooltip>(), invokeOnTooltipsClosedOnceCallbacks: true);
            EventRouter.SendUp<IPointerClick>(_text.SceneObject, it => it.OnPointerClick(e));
            return;
        }
        var (type, argument) = Read(_text.Links[index].Id);
        if (type == ClickableTextType.url || Tell(index, tooltips)) PlayClickSound();
        if (type == ClickableTextType.url) Follow(Enum.TryParse(argument, out UrlTarget target) ? new ActiveBuildSettings().GetUrl(target) : argument);
    }

    private void TellWordBelowPointer()
    {
        if (LinkAt(Devices.Pointer, _camera) is >= 0 and var index && GetInParents<IWidgetOwner>(inactive: true)?.TooltipManager is { } tooltips) Tell(index, tooltips);
    }

    /// <returns>Whether an explanation was shown. A web address has none.</returns>
    private bool Tell(int index, ITooltipManager tooltips)
    {
        var (type, argument) = Read(_text.Links[index].Id);
        if ((Instead?.Invoke(_text.Links[index].Id) ?? Explain(type, argument)) is not { IsEmpty: false } rows) return false;
        _currentTooltip = tooltips.ShowDynamicTooltip(SceneObject, PlaceOf(_text.Links[index]), Arrow, rows, hidden =>
        {
            if (hidden == _currentTooltip) (_currentTooltip, _currentLinkIndex) = (null, -1);
        });
        _currentLinkIndex = index;
        return true;
    }

    protected override void Fill(QuadList q) { }

    private static void PlayClickSound() => SoundPlayer.Instance?.PlaySfx(SoundPlayer.Instance.GetButtonSounds(ButtonSoundGlobalConfigType.Tooltip)?.ClickSoundEvent);

    /// <summary>Reads a link. Typographic quotes around it are ignored.</summary>
    internal static (ClickableTextType Type, string Argument) Read(string link)
    {
        link = link.Replace("“", "").Replace("”", "");
        foreach (var type in Enum.GetValues<ClickableTextType>())
            if (link.StartsWith($"{type}:", StringComparison.Ordinal)) return (type, link[(type.ToString().Length + 1)..]);
        return default;
    }

    private void Follow(string? address)
    {
        if (address == null) return;
        if (OnUrlClicked is { } listener) listener(address);
        else Run(OpenAddress(address));
    }

    private static System.Collections.IEnumerator OpenAddress(string address)
    {
        yield return new WaitSeconds(0.1f);
        Display.Open(address);
    }

    /// <summary>The index of the link that is nearest to the finger; -1 when none is within reach.</summary>
    private int LinkAt(Vector2 screen, Camera? camera)
    {
        var (found, least) = (-1, Around);
        if (_text.Links.Count == 0 || !_text.RectTransform.ScreenToLocal(screen, camera, out var at)) return -1;
        for (var i = 0; i < _text.Links.Count; i++)
        {
            var link = _text.Links[i];
            for (var letter = link.First; letter < link.First + link.Length; letter++)
            {
                var glyph = _text.Glyphs[letter];
                var distance = Vector2.Distance(at, Vector2.Clamp(at, glyph.Min, glyph.Max));
                if (distance < least) (found, least) = (i, distance);
            }
        }
        return found;
    }

    /// <summary>The rectangle of a link in pixels. If it continues in the next line, that of the longer part.</summary>
    private Rect PlaceOf(TextSpan link)
    {
        var line = Enumerable.Range(link.First, link.Length).Select(i => _text.Glyphs[i]).GroupBy(glyph => glyph.Min.Y).MaxBy(line => line.Max(glyph => glyph.Max.X) - line.Min(glyph => glyph.Min.X))!;
        var (all, seen) = (_text.RectTransform.Rect, _text.RectTransform.OnScreen());
        var scale = seen.Size / all.Size;
        var (min, max) = (new Vector2(line.Min(glyph => glyph.Min.X), line.Key), new Vector2(line.Max(glyph => glyph.Max.X), line.Max(glyph => glyph.Max.Y)));
        return Rect.MinMax(seen.Min + (min - all.Min) * scale, seen.Min + (max - all.Min) * scale);
    }

    private DynamicTooltipDefinition? Explain(ClickableTextType type, string argument)
    {
        var units = this.Player()?.UnitProgression;
        DynamicTooltipDefinition rows = new();
        switch (type)
        {
            case ClickableTextType.tooltip: return rows.AddDescription(text => text.Show(argument));
            case ClickableTextType.trait_tooltip: return Enum.TryParse(argument, out UnitTrait trait) ? Trait(trait) : null;
            case ClickableTextType.uniteffect_tooltip:
                if (Enum.TryParse(argument, out EffectType effect)) rows.AddTitle(title => KalnLocalization.Tooltips.UnitEffectTitle(title, effect, null)).AddSeparator();
                return rows.AddDescription(text => KalnLocalization.Tooltips.UnitEffectTooltip(text, argument));
            case ClickableTextType.damageprofile_tooltip when units != null && Enum.TryParse(argument, out DamageProfileType profile):
                return rows.AddDescription(text => KalnLocalization.Tooltips.DamageProfile(text, profile, units.GetDamageProfile(profile)));
            case ClickableTextType.alliance_tooltip when units != null:
                return rows.AddDescription(text => KalnLocalization.Tooltips.Alliance(text, argument, units.GetIdsOfFactionsByAlliance(argument))).AddOwnHeroes(units, null, argument);
            case ClickableTextType.ability_summon_tooltip:
                return units != null && CurrentAbilityConfig is { } config && int.TryParse(argument, NumberStyles.None, CultureInfo.InvariantCulture, out var index)
                    && units.GetSummonStats(index, config) is { } summoned ? Unit(units, summoned.UnitId, summoned.Stats, config.AbilityState) : Trait(UnitTrait.Summon);
            case ClickableTextType.ability_tooltip when CurrentAbilityConfig is { } ability:
                return rows.AddTitle(title => KalnLocalization.Abilities.Name(title, argument, isReleased: true, isActive: null)).AddSeparator()
                    .AddDescription(text => KalnLocalization.Abilities.CurrentLevelDescription(text, argument, ability, null, isReleased: true, isActive: null));
            default: return null;
        }

        DynamicTooltipDefinition Trait(UnitTrait trait) => rows.AddTitle(title => title.Show(KalnLocalization.Traits.TraitNameTerm(trait))).AddSeparator()
            .AddDescription(text => KalnLocalization.Tooltips.Trait(null, text, trait, units?.GetTraitAbilityConfig(trait)));
    }

    /// <summary>Explains a unit that can only be summoned by an ability.</summary>
    private static DynamicTooltipDefinition Unit(IUnitProgression units, string unitId, UnitStats stats, AbilityState state) =>
        new DynamicTooltipDefinition().AddTitle(KalnLocalization.Units.UnitShortNameTerm(units.GetVisualUnitId(unitId))).AddSeparator().AddSubtitle(KalnLocalization.Ui.BattlePreviewPopup_EnemyTooltip_Stats)
            .AddUnit(
                stats, units.GetPropertiesForUnit(unitId)?.Traits, from isActive in (bool[])[true, false] from ability in units.GetAbilities(unitId, isActive) ?? [] select (ability.Id, isActive),
                id => units.GetAbilityConfig(id, state));
}
