using System.Collections;
using Art;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>While the player looks at a unit, a wave runs over the tiles from which the effect's owner is weak, and an icon stands behind him.</summary>
[Shows(EffectType.WeakerRearArmourOwner)]
public sealed class WeakerRearArmourOwnerEffectVisuals : DefaultUnitEffectVisuals, IVisualsSelectUnitResponder
{
    public SceneObject TileEffect = null!, BorderTileEffect = null!, CritIcon = null!;

    /// <summary>The seconds between two waves.</summary>
    public float waveFrequency = 1;
    public float distanceBetweenTiles = 1, critSizeMultiplier = 1, critOffset, minAlpha = 0.2f, maxAlpha = 0.9f, minIconAlpha = 0.3f, maxIconAlpha = 1,
        minIconGrey = 0.5f, maxIconGrey = 1, minDistance, maxDistance;
    public Vector2 remapT = new(-1, 2), remapTIcon = new(0, 1);

    /// <summary>Whether there is a small icon on each tile instead of a large one.</summary>
    public bool smallIcons;

    private static readonly int _alpha = Shader.Id("_Alpha"), _lumins = Shader.Id("_Lumins");
    private readonly List<(SceneObject Shown, Renderer[] Parts, float Distance)> _tiles = [];
    private readonly List<SceneObject> _borders = [];
    private SceneObject _critIcon = null!;

    internal override void SetArt(Element element) =>
        (TileEffect, BorderTileEffect, CritIcon) = (AbilityArt.LastingEffect("sign", element, 0.7f), AbilityArt.EndOfWeakness(Transform.Parent!), AbilityArt.CriticalMark(Transform.Parent!));

    protected override IEnumerator DeactivateEffectInternal()
    {
        KalnViewLogger.Log("DEACTIVATE WeakerRearArmourOwnerEffectVisuals", LogTopic.BattleVisuals, LogLevel.Info);
        yield break;
    }

    /// <summary>Shows the tiles. They belong to the unit with the effect, whichever unit the player looks at.</summary>
    public void Highlight(AUnitView unitView)
    {
        CleanUp();
        if (TargetUnit!.IsNullOrDisposed()) return;
        var marked = Utils.Board.Tiles.GetAll().FindAll(tile => tile.HasEffect(EffectType.WeakerRearArmourTile));
        if (marked.Count == 0) return;
        // An idle unit turns its face to the player, so its back can be found only by the marked tiles.
        var behind = marked.Aggregate(default(Vector3), (sum, tile) => sum + tile.Position) / marked.Count;
        var ahead = ((TargetUnit.Position - behind) with { Y = 0 }).NormalizedOrZero();
        if (ahead == default) ahead = TargetUnit.Transform.Forward;
        foreach (var tile in marked)
        {
            var way = (TargetUnit.Position - tile.Position) with { Y = 0 };
            var along = ahead * Vector3.Dot(way, ahead);
            var shown = Utils.Effects.Instantiate.InstantiateEffectAt(TileEffect, tile.Position);
            _tiles.Add((shown, shown.GetInChildren<Renderer>(), along.Length()));
            (minDistance, maxDistance) = (MathF.Min(minDistance, along.Length()), MathF.Max(maxDistance, along.Length()));
            var angle = Utils.Math.GetUnsigned360Angle(along);
            if (marked.Contains(Utils.Board.Tiles.GetAdjacentTileFromDirection(tile, angle)!)) continue;
            var border = Utils.Effects.Instantiate.InstantiateEffectAt(BorderTileEffect, tile.Position);
            border.Transform.Rotation = Turn.About(Vector3.UnitY, way.AngleTo(along) >= 0 ? angle - 300 : angle);
            _borders.Add(border);
        }
        foreach (var tile in _tiles) SetAll(tile.Parts, minAlpha);
        _critIcon = Utils.Effects.Instantiate.InstantiateEffectAt(CritIcon, TargetUnit.Position - ahead * ((minDistance + maxDistance + critOffset) / 2));
        _critIcon.Transform.LocalScale = new(maxDistance * critSizeMultiplier);
        Run(TileAnimation());
    }

    public void UnhighlightUnit(AUnitView unitView) => CleanUp();
    protected override void OnDisabled() => CleanUp();

    public IEnumerator TileAnimation()
    {
        var mark = _critIcon.GetInChildren<Renderer>();
        // Opaque materials ignore the alpha of a colour, so the value has to be set.
        SetAll(mark, 0);
        for (var time = waveFrequency;; time -= BattleTime.DeltaTime)
        {
            if (time <= 0) time = waveFrequency;
            foreach (var tile in _tiles)
            {
                var at = remapT.X * (time * maxDistance / waveFrequency - tile.Distance * distanceBetweenTiles);
                SetAll(tile.Parts, RiseAndFall(at, minAlpha, maxAlpha));
                if (!smallIcons) continue;
                var (icon, ofIcon) = (tile.Parts.ElementAtOrDefault(1), (at + remapTIcon.X) * remapTIcon.Y);
                Set(icon, _alpha, RiseAndFall(ofIcon, minIconAlpha, maxIconAlpha));
                Set(icon, _lumins, RiseAndFall(ofIcon, minIconGrey, maxIconGrey));
            }
            if (!smallIcons) SetAll(mark, RiseAndFall((time + remapTIcon.X) * remapTIcon.Y / waveFrequency, minIconAlpha, maxIconAlpha));
            yield return null;
        }
    }

    public void CleanUp()
    {
        StopAll();
        foreach (var tile in _tiles) Destroy(tile.Shown);
        foreach (var border in _borders) Destroy(border);
        Destroy(_critIcon);
        _tiles.Clear();
        _borders.Clear();
        _critIcon = null!;
    }

    private static void SetAll(Renderer[] renderers, float alpha)
    {
        foreach (var renderer in renderers) Set(renderer, _alpha, alpha);
    }

    private static void Set(Renderer? renderer, int property, object value)
    {
        if (renderer != null) renderer.Block[property] = value;
    }

    /// <summary>Interpolates from a to b in the middle of the time, and back to a.</summary>
    private static float RiseAndFall(float share, float a, float b) =>
        share <= 0.5f ? a + float.Clamp(2 * share, 0, 1) * (b - a) : b + float.Clamp(2 * (share - 0.5f), 0, 1) * (a - b);
}
