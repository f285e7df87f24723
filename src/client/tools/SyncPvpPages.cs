#nullable disable annotations
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Players' pictures with all that can stand on them.</summary>
sealed class AvatarPage : GalleryPage
{
    const string Premium = "belvora_pellion_02";

    public override string Name => "avatars";
    public override int Order => 64;

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        sheet.Caption = "Players' pictures";
        UnitArt.Know([new() { Id = "sarmaAlmoric", Faction = "Sarmanites" }, new() { Id = "belvoraPellion", Faction = "BelvoraOrdovar" }, new() { Id = "vethruQuellor", Faction = "Vethrune" }]);
        var pool = new WidgetPool();
        pool.Init(
            Answers.Create<IPlayerProgression>((question, arguments) => question == nameof(IPlayerProgression.GetAvatarConfig)
                ? new AvatarConfigDto { avatarId = (string)arguments[0], condition = "rewarded", effect = Equals(arguments[0], Premium) ? AvatarConfigDto.PREMIUM_EFFECT : null, value = "belvoraPellion" } : null),
            Answers.Create<IUnitProgression>((question, _) => question == nameof(IUnitProgression.GetPropertiesForUnit) ? new UnitProperties { FactionId = "BelvoraOrdovar" } : null),
            Answers.Create<IFeatureUnlocker>((question, _) => question == nameof(IFeatureUnlocker.CanDownloadDLC) ? true : null));
        var template = PoolableWidget.CreateTemplate<PlayerAvatarWidget>(sheet.Body, 170, 170);
        AvatarData usual = AvatarData.CreateDefault(), premium = new(Premium, "frameLegend"), other = new("vethru_quellor_01", "frameBlue");
        (string, Action<PlayerAvatarWidget>)[] all =
        [
            ("Usual", it => it.Show(usual)), ("Chosen", it => it.Show(other, isSelected: true)), ("Present", it => { it.Show(usual); it.ChangeCurrent(true); }),
            ("Premium", it => it.Show(premium)), ("Locked", it => it.Show(other, isLocked: true)), ("To be unlocked", it => it.Show(other, isLocked: true, canCheatUnlock: true)),
            ("With its level", it => it.Show(other, heroLevel: 14)), ("Something new", it => it.Show(usual, onUpdateGreenDot: () => ImprovementState.Green(3))), ("Unknown", it => it.Show(AvatarData.CreateUnknown(null))),
            ("Arrow up", it => it.Show(usual, arrowIndicatorDirection: PlayerAvatarWidget.ArrowIndicatorDirection.Top)), ("Arrow right", it => it.Show(usual, arrowIndicatorDirection: PlayerAvatarWidget.ArrowIndicatorDirection.Right)),
            ("Empty", it => it.Show(new("", ""))),
        ];
        for (var i = 0; i < all.Length; i++)
        {
            var place = At(Shape.New<RectTransform>("Place", "", sheet.Body), Align.UpperCenter, (i % 3 - 1) * 340, -40 - i / 3 * 340, 170, 170);
            all[i].Item2(pool.GetInstance(GuiId.AvatarWidget, template, Shape.New<RectTransform>("Inside", "", place).Stretch()));
            Text(all[i].Item1, "caption.center", place, Align.LowerCenter, 0, -100, 320, 36, Align.MiddleCenter);
        }
    }
}
