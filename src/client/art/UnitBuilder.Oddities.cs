/*
 * Adds the solids of unusual bodies to the shared builder _s. Shell, Belly, SpiderLegs and Collar
 * choose no bone, so their parts go to whichever bone is current when they are called. Pebble,
 * Spore, Boulder and Skeleton build a body from the ground up: they place bones with On or Still,
 * and parts added after a bone is chosen belong to it. Frames opened with using nest, and last
 * until their scope ends. On the board, where _isSmall is set, several shapes are tilted up,
 * enlarged or simplified.
 */
using Engine;

namespace Art;

// Special bodies, which are named after their form
internal partial class UnitBuilder
{
    /// <summary>The shell is wider than the shoulders and higher than the head, so that it is seen from the front too.</summary>
    private void Shell(float top)
    {
        Paint horn = new(Color.Rgb(0xB9813A), 0.5f), seam = new(Color.Rgb(0x4A2C1A), 0.2f);
        using var place = _s.At(new(0, top * 0.90f, -0.62f), pitch: -8, scale: _isSmall ? 0.86f : 1);
        _s.Ball(seam, default, 1.36f, 1.36f, 0.50f, 14);
        var rim = new Vector3[17];
        // Seventeen points make sixteen steps of 22.5 degrees. The last point falls on the first,
        // which closes the ring. At 1.34 it lies just within the shell's radius of 1.36, so it
        // hugs the edge.
        for (var i = 0; i < rim.Length; i++) rim[i] = new Vector3(MathF.Cos(i * MathF.Tau / 16), MathF.Sin(i * MathF.Tau / 16), 0) * 1.34f;
        _s.Horn(_bone, 0.11f, 0.11f, rim);
        _s.Ball(horn, new(0, 0, -0.40f), 0.44f, 0.44f, 0.20f, 8);
        for (var i = 0; i < 7; i++)
            using (_s.At(default, roll: i * 360f / 7))
            using (_s.At(new(0, 0.84f, 0))) _s.Plate(horn, 0.92f, 0.2f, 0.03f, Polygon(6, 0.40f));
    }

    /// <summary>
    /// The centre lies at 36% of the given height and a little forward. Sores sit 0.92 out along
    /// their turned axis and are 0.11 deep, so they reach 1.03 and just break through a skin whose
    /// largest radius is 1.02.
    /// </summary>
    private void Belly(float top)
    {
        using var place = _s.At(new(0, top * 0.36f, 0.26f));
        _s.Ball(new(Color.Rgb(0xA88CC4), 0.5f), default, 1.02f, 0.90f, 0.98f, 14);
        // The belly has sores like those of a spore, as both burst.
        foreach (var (yaw, pitch) in new[] { (0, -38), (-42, -14), (38, -10), (-6, 12), (80, -24), (-84, -20) })
            using (_s.At(default, yaw: yaw, pitch: pitch)) _s.Ball(new(Color.Rgb(0xFF6A2E), 0, 1), new(0, 0, 0.92f), 0.20f, 0.20f, 0.11f, 8);
    }

    /// <summary>
    /// Both mirrors the legs, which makes six, or four on the board. They rise from the back, and
    /// each next knee is lower and further out: off the board from 0.78 wide and 1.30 above top to
    /// 1.50 wide and 0.34 above it.
    /// </summary>
    private void SpiderLegs(float top) => _s.Both(_ =>
    {
        // On the board few thick legs stay above the own tile.
        var (legs, reach, thick) = _isSmall ? (2, 0.72f, 0.19f) : (3, 1, 0.15f);
        for (var i = 0; i < legs; i++)
        {
            var knee = new Vector3((0.78f + i * 0.36f) * reach, top + 1.30f - i * (_isSmall ? 0.66f : 0.48f), -0.62f);
            _s.Limb(_trim, new(0.22f, top - i * 0.2f, -0.42f), knee, thick, thick * 0.85f, 6);
            // The claw starts at the knee with the limb's full thickness, to cover the joint, then
            // bends outward, forward and down. Its offsets shrink with reach, so a change of reach
            // moves knee and claw together.
            _s.Horn(_trim, thick, 0.02f, knee, knee + new Vector3(0.36f, -0.04f, 0.3f) * reach, knee + new Vector3(0.48f, -0.56f, 0.7f) * reach);
        }
    });

    /// <summary>The collar has spikes, and torn chains on both sides.</summary>
    private void Collar()
    {
        using (_s.At(new(0, 1.34f, 0.70f), pitch: 64))
        {
            _s.Loft(_dark, 10, new(-0.12f, 0.42f, 0.42f), new(0.12f, 0.40f, 0.40f));
            // Spikes start at 0.38, inside the collar's radius of about 0.41, so that no gap shows
            // at their base. Eight of them at 45 degrees close the circle.
            if (!_isSmall) for (var i = 0; i < 8; i++) using (_s.At(default, yaw: i * 45)) _s.Horn(_bone, 0.09f, 0.01f, new(0, 0, 0.38f), new(0, 0, 0.52f), new(0, 0, 0.68f));
        }
        _s.Both(_ => { using (_s.At(new(0.40f, 1.26f, 0.62f), roll: 14)) Links(4, 0.27f); });
    }

    private void Pebble()
    {
        // The unit is small, so it is enlarged to be seen above its bars.
        using var size = _s.At(default, scale: 2);
        On(Root, new(0, 0.5f, 0));
        Paint rock = new(Color.Rgb(0xB4AE9E), 0.15f);
        _s.Loft(rock, 8, new(0.22f, 0.36f, 0.34f, 3), new(0.56f, 0.60f, 0.52f, 2.6f), new(1.0f, 0.52f, 0.46f, 3, Dx: -0.04f), new(1.24f, 0.24f, 0.24f, 3, Dx: -0.08f));
        _s.Ball(new(Color.Rgb(0x7C9A50), 0.05f), new(-0.10f, 1.18f, -0.04f), 0.34f, 0.14f, 0.30f, 8);
        _s.Both(_ => { _s.Ball(_dark, new(0.20f, 0.86f, 0.46f), 0.15f, 0.15f, 0.08f, 6); Eye(0.20f, 0.86f, 0.52f, 0.08f); });
        Still(0.7f);
        _s.Both(side =>
        {
            On(side > 0 ? LeftLeg : RightLeg, new(0.24f, 0.3f, 0));
            // The feet are 0.30 high while the rock begins at 0.22. This overlap hides the joint
            // when the legs move.
            _s.Block(_low, new(0.26f, 0, 0.08f), 0.32f, 0.30f, 0.46f, 0.07f, 0.7f);
        });
    }

    /// <summary>Builds a swollen bladder that drifts and is about to burst: one eye over a mouth full of teeth.</summary>
    private void Spore()
    {
        // On the board it drifts low over the middle of its tile. Higher up it would seem to be on the next one.
        using var up = _s.At(new(0, _isSmall ? 0.5f : 1.5f, 0));
        On(Root, default);
        Still(0);
        // The tilt is opened after On and Still, so it turns the parts but not the places of the
        // bones. Lens adds its own tilt, so on the board the eye looks up more steeply than the
        // body.
        using var seen = _s.At(default, pitch: _isSmall ? -LooksUp : 0);
        // Only a spore without a trade wears the main colour. With any trade, skin and sores take
        // fixed colours instead, while the finish of _main is kept.
        var skin = _look.Trade == Trade.None ? _main : _main with { Color = Color.Rgb(0xB06A2C) };
        Paint dark = skin with { Color = skin.Color.Dark(0.42f) }, sore = new(Color.Rgb(_look.Trade == Trade.None ? 0xFF6A2E : 0xFFF09A), 0, 1), thorn = new(_bone.Color.Mix(_trim.Color, 0.3f), 0.4f);
        _s.Bone = Skull;
        _s.Ball(skin, default, 0.80f, 0.74f, 0.78f, 16);
        for (var i = 0; i < 7; i++)
            using (_s.At(default, roll: i * 360f / 7))
            {
                _s.Loft(dark, 8, new(0.62f, 0.26f, 0.26f), new(0.80f, 0.18f, 0.18f));
                // The thorn begins at 0.74, inside the dark wart that ends at 0.80. Its points
                // drift sideways to 0.10, so all seven lean the same way around the face.
                _s.Horn(thorn, 0.15f, 0.02f, new(0, 0.74f, 0), new(0.03f, 0.94f, 0), new(0.10f, 1.14f, 0));
            }
        _s.Both(_ => _s.Ball(sore, new(0.56f, 0.10f, 0.48f), 0.15f, 0.18f, 0.12f, 8));
        _s.Ball(dark, new(0, 0.24f, 0.56f), 0.42f, 0.38f, 0.24f, 12);
        Lens(new(0, 0.20f, 0.60f), 0.32f);
        _s.Ball(_dark, new(0, -0.34f, 0.58f), 0.46f, 0.20f, 0.18f, 12);
        _s.Both(_ => _s.Horn(_bone with { Glow = 0.3f }, 0.15f, 0.02f, new(0.19f, -0.20f, 0.73f), new(0.18f, -0.50f, 0.76f)));
    }

    /// <summary>Builds a rock that has woken up: a heavy brow, two eyes that glow below it, and a mouth like a crack.</summary>
    private void Boulder()
    {
        On(Root, new(0, 0.4f, 0));
        Still(0.8f);
        _s.Bone = Skull;
        Paint rock = new(Color.Rgb(0x7C8496), 0.1f), top = new(Color.Rgb(0xA2A9B8), 0.1f), moss = new(Color.Rgb(0x5F9A34), 0.05f), bloom = new(Color.Rgb(0xFFF3DC), 0.1f, 0.15f);
        // Both lofts share this ring, so the light top meets the dark rock without a gap. Change
        // it here, not in one of them.
        Ring shoulder = new(1.04f, 0.76f, 0.64f, Dz: -0.16f);
        _s.Loft(rock, 6, new(0, 0.90f, 0.84f), new(0.40f, 0.98f, 0.92f), shoulder);
        _s.Loft(top, 6, shoulder, new(1.40f, 0.42f, 0.36f, Dx: -0.06f, Dz: -0.24f));
        using (_s.At(new(0.74f, 0, 0.50f), yaw: 35)) _s.Loft(top, 6, new(0, 0.42f, 0.38f), new(0.26f, 0.44f, 0.40f), new(0.54f, 0.22f, 0.20f));
        using (_s.At(new(0, 0.74f, 0.62f), pitch: -LooksUp))
        {
            _s.Both(_ =>
            {
                _s.Ball(_dark, new(0.28f, 0, 0), 0.21f, 0.17f, 0.12f, 8);
                // The glow reaches 0.15 forward and its socket 0.12, so only a thin cap stands out
                // of the dark.
                _s.Ball(new(Color.Rgb(0xFFD75E), 0, 1), new(0.26f, -0.02f, 0.09f), 0.11f, 0.10f, 0.06f, 8);
                using (_s.At(new(0.30f, 0.10f, 0.04f), roll: 16)) _s.Block(top, default, 0.56f, 0.18f, 0.30f, 0.05f);
            });
            // The outline runs along the lower edge to the right and back along the upper edge,
            // counter-clockwise like the plates of the skeleton.
            using (_s.At(new(0, -0.42f, 0.06f))) _s.Plate(_dark, 0.16f, 0.2f, 0, new(-0.36f, -0.10f), new(-0.12f, -0.02f), new(0.10f, -0.10f), new(0.36f, -0.02f), new(0.30f, 0.10f), new(0.08f, 0.04f), new(-0.14f, 0.12f));
        }
        // The moss hangs over the edge of the light top, which tells the stone's height from above.
        _s.Ball(moss, new(-0.22f, 1.34f, -0.22f), 0.46f, 0.24f, 0.38f, 10);
        _s.Ball(moss, new(-0.60f, 1.08f, 0.02f), 0.26f, 0.26f, 0.26f, 8);
        // The blossoms are centred almost on the surface of the large moss cushion, which is about
        // 1.55 high there. If the moss moves, they must move too.
        foreach (var at in new Vector3[] { new(-0.36f, 1.56f, -0.06f), new(-0.06f, 1.54f, -0.08f) }) _s.Ball(bloom, at, 0.08f, 0.06f, 0.08f, 6);
    }

    /// <summary>Builds a skeleton that walks and strikes: light bones around a dark inside, so that each rib is seen.</summary>
    private void Skeleton()
    {
        Paint bone = new(Color.Rgb(0xDCC79A), 0.1f), joint = new(Color.Rgb(0x9C7F56), 0.1f), hollow = new(Color.Rgb(0x2A1C2E), 0);
        On(Root, new(0, 1.05f, 0));
        _s.Block(bone, new(0, 0.96f, 0), 0.62f, 0.24f, 0.40f, 0.07f, 0.8f);
        // A rag in the people's colour hangs from the hips.
        foreach (var way in new[] { 1, -1 }) using (_s.At(new(0, 1.02f, 0.23f * way), pitch: -8 * way)) _s.Plate(_cloth, 0.07f, 0.1f, 0, new(-0.10f, -0.62f), new(0.02f, -0.44f), new(0.16f, -0.66f), new(0.24f, 0.06f), new(-0.24f, 0.06f));
        On(Chest, new(0, 1.15f, 0));
        _s.Limb(joint, new(0, 1.10f, -0.04f), new(0, 1.95f, -0.04f), 0.11f, 0.11f, 6);
        _s.Loft(hollow, 8, new(1.32f, 0.22f, 0.18f), new(1.50f, 0.36f, 0.27f), new(1.86f, 0.34f, 0.26f));
        // Each rib is 0.12 high and they repeat every 0.20, which leaves gaps of 0.08 where the
        // dark inside shows: the first spans 1.34 to 1.46, the next starts at 1.54. Taller ribs
        // would close the gaps.
        for (var i = 0; i < 3; i++) _s.Loft(bone, 10, new(1.34f + i * 0.20f, 0.33f + i * 0.05f, 0.25f + i * 0.04f, 2.6f), new(1.40f + i * 0.20f, 0.39f + i * 0.05f, 0.31f + i * 0.04f, 2.6f), new(1.46f + i * 0.20f, 0.33f + i * 0.05f, 0.25f + i * 0.04f, 2.6f));
        _s.Block(bone, new(0, 1.40f, 0.34f), 0.13f, 0.50f, 0.10f, 0.03f);
        // No part follows for this bone, as the arms choose their own at once. The call only gives
        // it a place.
        On(Back, new(0, 1.6f, -0.3f));
        _s.Both(side =>
        {
            On(side > 0 ? LeftArm : RightArm, new(0.56f, 1.86f, 0));
            // Both mirrors x, so each side is written with positive x, and side serves only for
            // what differs: the left hand is held low and forward, the right one is raised to
            // strike.
            var (shoulder, elbow, hand) = (new Vector3(0.56f, 1.84f, 0), new Vector3(0.86f, 1.44f, 0.04f), side > 0 ? new Vector3(0.90f, 1.30f, 0.60f) : new Vector3(0.98f, 1.86f, 0.46f));
            _s.Ball(joint, shoulder, 0.19f, 0.17f, 0.19f, 8);
            _s.Limb(bone, shoulder, elbow, 0.10f, 0.10f, 6);
            _s.Ball(joint, elbow, 0.14f, 0.14f, 0.14f, 6);
            _s.Limb(bone, elbow, hand, 0.10f, 0.10f, 6);
            using (_s.In(Solid.Along(hand, hand + new Vector3(0, side > 0 ? 0.1f : 0.7f, 0.7f))))
            {
                _s.Block(joint, new(0, -0.06f, 0), 0.27f, 0.20f, 0.18f, 0.05f);
                for (var i = -1; i <= 1; i++) _s.Horn(bone, 0.085f, 0.01f, new(i * 0.12f, 0.10f, 0), new(i * 0.19f, 0.32f, -0.04f), new(i * 0.19f, 0.52f, 0.06f));
                // Only the right hand sets a tip, at 0.5 along the hand, close to where its claws
                // end at 0.52.
                if (side < 0) Tip(0.5f);
            }
            On(side > 0 ? LeftLeg : RightLeg, new(0.22f, 1.0f, 0));
            // The sign of side puts the left foot 0.10 ahead and the right one as far behind, a
            // stride even at rest.
            var (hip, knee, foot) = (new Vector3(0.22f, 0.98f, 0), new Vector3(0.30f, 0.58f, 0.12f), new Vector3(0.30f, 0.12f, side * 0.10f));
            _s.Limb(bone, hip, knee, 0.11f, 0.10f, 6);
            _s.Ball(joint, knee, 0.15f, 0.14f, 0.15f, 6);
            _s.Limb(bone, knee, foot, 0.10f, 0.09f, 6);
            _s.Block(joint, foot with { Y = 0 } + new Vector3(0, 0, 0.10f), 0.28f, 0.15f, 0.48f, 0.05f, 0.8f);
        });
        On(Skull, new(0, 2.0f, 0));
        // Skull parts are placed around this centre, so tilt and scale turn and enlarge the face
        // as a whole.
        using (_s.At(new(0, 2.42f, 0.04f), pitch: _isSmall ? -LooksUp : 0, scale: _isSmall ? 1.3f : 1.1f))
        {
            _s.Ball(bone, new(0, 0.08f, -0.03f), 0.42f, 0.38f, 0.41f, 12);
            _s.Block(bone, new(0, -0.36f, 0.14f), 0.40f, 0.22f, 0.36f, 0.06f, 1.15f);
            for (var i = -1; i <= 1; i++) _s.Block(hollow, new(i * 0.12f, -0.33f, 0.32f), 0.035f, 0.12f, 0.03f, 0.01f);
            using (_s.At(new(0, -0.12f, 0.37f))) _s.Plate(hollow, 0.08f, 0.2f, 0.01f, new(-0.06f, -0.05f), new(0.06f, -0.05f), new(0, 0.08f));
            _s.Both(_ =>
            {
                _s.Ball(hollow, new(0.17f, 0.05f, 0.32f), 0.135f, 0.14f, 0.09f, 8);
                _s.Ball(_glow, new(0.16f, 0.05f, 0.405f), 0.045f, 0.045f, 0.03f, 6);
            });
        }
    }
}
