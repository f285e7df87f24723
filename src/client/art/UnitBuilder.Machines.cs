using Engine;

namespace Art;

// Machines of war: toys with a face, which looks to the player while the barrel points to the enemies
internal partial class UnitBuilder
{
    /// <summary>Builds a gun that nobody serves. Each alliance has its own kind, as a player often leads two of them.</summary>
    private void Platform()
    {
        On(Root, new(0, 0.2f, 0));
        switch (_look.Faction.Alliance)
        {
            case Alliance.Dominion: Toad(); break;
            case Alliance.Tharix: Beetle(); break;
            default: Cyclops(); break;
        }
        Fix();
    }

    /// <summary>Builds a squat turret with two barrels below a broad head, whose eyes stand out.</summary>
    private void Toad()
    {
        // The light of a board comes from above, and would leave the belly as dark as the ground.
        Paint hull = new(Toned(_main.Color, 0.46f).Mix(Color.Rgb(0x6C7A70), 0.25f), 0.2f), pale = new(Toned(_trim.Color, 0.74f), 0.1f, _isOnBoard ? 0.35f : 0);
        _s.Both(_ => { foreach (var z in new[] { 0.56f, -0.62f }) _s.Block(hull, new(0.72f, 0, z), 0.54f, 0.46f, 0.62f, 0.10f, 0.8f); });
        On(Chest, new(0, 0.4f, 0));
        _s.Loft(pale, 14, new(0.26f, 0.66f, 0.66f, 2.4f), new(0.56f, 0.86f, 0.86f, 2.4f), new(1.00f, 0.78f, 0.78f, 2.4f));
        // Raised barrels must not hide the eyes.
        On(RightArm, new(0, 0.9f, 0.6f));
        _s.Both(_ => Muzzled(new(0.30f, 0.88f, 0.40f), new(0.30f, 1.22f, 1.42f), 0.20f, _barrel, _brass));
        _tips.Add((_s.Bone, _s.Here(new(0, 1.26f, 1.65f))));
        On(Skull, new(0, 1.1f, 0));
        _s.Loft(hull, 16, new(0.98f, 0.80f, 0.76f), new(1.14f, 0.86f, 0.82f), new(1.40f, 0.72f, 0.68f), new(1.58f, 0.40f, 0.38f));
        _s.Both(_ =>
        {
            _s.Ball(hull, new(0.38f, 1.68f, 0.08f), 0.37f, 0.37f, 0.35f, 12);
            Lens(new(0.38f, 1.76f, 0.22f), 0.32f);
        });
    }

    /// <summary>Builds a cannon on two large wheels, with one eye above its thick barrel.</summary>
    private void Cyclops()
    {
        Paint hull = new(Toned(_main.Color, 0.70f).Mix(Color.Rgb(0xA8B4C8), 0.4f), 0.3f), bright = new(Toned(_trim.Color, 0.52f).Mix(_brass.Color, 0.5f), 0.15f);
        Wheels(_wood, _brass);
        _s.Limb(_dark, new(0, 0.58f, -0.2f), new(0, 0.14f, -1.10f), 0.22f, 0.16f);
        On(Chest, new(0, 0.6f, 0));
        _s.Ball(hull, new(0, 0.90f, -0.22f), 0.60f, 0.58f, 0.62f, 14);
        On(RightArm, new(0, 0.90f, -0.1f));
        // On a stage it is seen from ahead, where a high barrel would hide the eye.
        var (mouth, neck) = _isSmall ? (1.26f, 0) : (0.84f, 0.30f);
        Muzzled(new(0, 0.88f, 0.10f), new(0, mouth, 1.36f), 0.34f, _barrel, bright);
        _tips.Add((_s.Bone, _s.Here(new(0, mouth + 0.06f, 1.65f))));
        On(Skull, new(0, 1.2f + neck, -0.22f));
        if (neck > 0) _s.Limb(_dark, new(0, 1.1f, -0.22f), new(0, 1.2f + neck, -0.22f), 0.34f, 0.34f);
        using var raised = _s.At(new(0, neck, 0));
        _s.Loft(bright, 14, new(1.20f, 0.50f, 0.50f, Dz: -0.22f), new(1.34f, 0.48f, 0.48f, Dz: -0.22f));
        _s.Ball(hull, new(0, 1.50f, -0.22f), 0.50f, 0.46f, 0.48f, 14);
        Lens(new(0, 1.56f, 0.02f), 0.42f);
    }

    /// <summary>Builds a beetle that carries a mortar instead of wings.</summary>
    private void Beetle()
    {
        Paint hull = new(Toned(_main.Color, 0.62f), 0.2f), pale = new(Toned(_trim.Color, 0.74f), 0.1f);
        _s.Both(_ => { for (var i = 0; i < 3; i++) _s.Horn(pale, 0.19f, 0.12f, new(0.5f, 0.50f, 0.46f - i * 0.46f), new(0.98f, 0.62f, 0.58f - i * 0.58f), new(1.12f, 0.04f, 0.64f - i * 0.64f)); });
        On(Chest, new(0, 0.5f, 0));
        _s.Ball(hull, new(0, 0.62f, -0.20f), 0.80f, 0.50f, 0.84f, 14);
        On(RightArm, new(0, 0.8f, -0.3f));
        Muzzled(new(0, 0.80f, -0.42f), new(0, 1.56f, -0.10f), 0.42f, hull, pale);
        _tips.Add((_s.Bone, _s.Here(new(0, 1.9f, 0))));
        On(Skull, new(0, 0.7f, 0.3f));
        _s.Ball(hull, new(0, 0.70f, 0.62f), 0.52f, 0.44f, 0.42f, 12);
        _s.Both(_ => Lens(new(0.28f, 0.92f, 0.82f), 0.28f));
    }

    /// <summary>Builds a gun on wheels. Its gunner looks over the barrel, as each people is known by its faces.</summary>
    private void Gun()
    {
        On(Root, new(0, 0.2f, 0));
        Wheels(_limb, _grip);
        On(Chest, new(0, 0.6f, 0));
        _s.Loft(_main, 12, new(0.40f, 0.48f, 0.40f, 3, Dz: -0.36f), new(1.20f, 0.60f, 0.46f, 3, Dz: -0.40f), new(1.48f, 0.34f, 0.30f, Dz: -0.40f));
        On(RightArm, new(0, 0.90f, 0));
        Muzzled(new(0, 0.88f, 0), new(0, 1.22f, 1.36f), 0.32f, _grip, _main);
        _tips.Add((_s.Bone, _s.Here(new(0, 1.28f, 1.65f))));
        On(Skull, new(0, 1.5f, -0.4f));
        using (_s.At(new(0, 1.90f, -0.34f), pitch: -LooksUp, scale: 1.4f)) Helmet();
        Fix();
    }

    /// <summary>Builds a machine without a gun, which runs over its enemies. Its bumper has stripes like the ground on which it charges, and its driver looks out at the top.</summary>
    private void Ram()
    {
        On(Root, new(0, 0.5f, 0));
        Wheels(_back, _brass);
        On(Chest, new(0, 0.6f, 0));
        _s.Loft(_metal, 14, new(0.30f, 0.56f, 0.80f, 4), new(0.56f, 0.64f, 0.92f, 4), new(1.12f, 0.62f, 0.80f, 4), new(1.30f, 0.50f, 0.56f, 3));
        var light = _brass;
        for (var i = -2; i <= 2; i++)
            using (_s.At(new(i * 0.40f, 0.56f, 1.16f - i * i * 0.05f), yaw: i * 10, pitch: -30)) _s.Block(i % 2 == 0 ? light : _dark, default, 0.42f, 0.80f, 0.32f, 0.05f);
        _tips.Add((_s.Bone, _s.Here(new(0, 0.8f, 1.5f))));
        On(Skull, new(0, 1.4f, -0.1f));
        _s.Loft(_dark, 12, new(1.30f, 0.50f, 0.50f, Dz: -0.12f), new(1.46f, 0.46f, 0.46f, Dz: -0.12f));
        using (_s.At(new(0, 1.84f, -0.10f), pitch: _isSmall ? -LooksUp : 0, scale: 1.35f)) Helmet();
        On(RightArm, new(0, 0.8f, 0));
        Fix();
    }

    /// <summary>Places the bones that a machine has no parts for.</summary>
    private void Fix()
    {
        foreach (var bone in new[] { LeftArm, RightLeg, LeftLeg, Back }) if (_pivots[bone] == default) On(bone, new(0, 0.4f, 0));
    }

    /// <summary>Builds two large wheels, which turn when the machine moves.</summary>
    private void Wheels(Paint tyre, Paint hub) => _s.Both(side =>
    {
        On(side > 0 ? LeftLeg : RightLeg, new(0.66f, 0.62f, -0.06f));
        using var wheel = _s.At(new(0.66f, 0.62f, -0.06f), roll: -90);
        _s.Loft(tyre, 16, new(0, 0.64f, 0.64f), new(0.08f, 0.70f, 0.70f), new(0.22f, 0.70f, 0.70f), new(0.28f, 0.62f, 0.62f));
        _s.Loft(_dark, 14, new(0.26f, 0.48f, 0.48f), new(0.31f, 0.46f, 0.46f));
        _s.Loft(hub, 10, new(0.26f, 0.26f, 0.26f), new(0.40f, 0.20f, 0.20f));
    });

    /// <summary>Builds a barrel with a broad ring around its dark mouth.</summary>
    private void Muzzled(Vector3 from, Vector3 to, float r, Paint tube, Paint ring)
    {
        using var place = _s.In(Solid.Along(from, to));
        var length = (to - from).Length();
        _s.Loft(tube, 12, new(0, r, r), new(length, r * 0.9f, r * 0.9f));
        _s.Loft(ring, 12, new(length - r * 0.5f, r * 1.16f, r * 1.16f), new(length, r * 1.34f, r * 1.34f), new(length + r * 0.5f, r * 1.28f, r * 1.28f));
        _s.Loft(_dark, 12, new(length + r * 0.4f, r * 0.84f, r * 0.84f), new(length + r * 0.56f, r * 0.80f, r * 0.80f));
    }

    /// <summary>Builds a light eye, which looks up to the player on the board.</summary>
    private void Lens(Vector3 at, float r)
    {
        using var place = _s.At(at, pitch: _isSmall ? -LooksUp : -6);
        _s.Ball(new(Color.Rgb(0xF6F0DC), 0.1f, 0.5f), default, r, r, r * 0.9f, 12);
        _s.Ball(_dark, new(0, 0, r * 0.62f), r * 0.52f, r * 0.58f, r * 0.42f, 10);
        _s.Ball(new(Color.Rgb(0xFFFFFF), 0, 1), new(r * 0.2f, r * 0.24f, r * 0.98f), r * 0.15f, r * 0.15f, r * 0.1f, 6);
    }
}
