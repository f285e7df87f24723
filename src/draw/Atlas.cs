namespace Draw;

/// <summary>Interface pictures on one texture: painted when they change, copied to the screen in one draw call.</summary>
public sealed class Atlas
{
    readonly RenderTexture2D page;
    readonly Action resume;
    Vector2 move;
    float x, y, row;

    public Atlas(int width, int height)
    {
        page = Page.New(width, height);
        resume = () => { Raylib.BeginTextureMode(page); Rlgl.Translatef(move.X, move.Y, 0); };
    }

    /// <summary>Reserves a place; places are filled row by row.</summary>
    public Rectangle Take(float width, float height)
    {
        if (x + width > page.Texture.Width) (x, y, row) = (0, y + row, 0);
        var cell = new Rectangle(x, y, width, height);
        (x, row) = (x + width, Math.Max(row, height));
        return cell;
    }

    /// <summary>Paints a place anew. The painter works as if the place began at the given point of the page it knows.</summary>
    public void Paint(Rectangle cell, float left, float top, Action paint)
    {
        move = new(cell.X - left, cell.Y - top);
        (Scene.Resume = resume)();
        Raylib.BeginScissorMode((int)cell.X, (int)cell.Y, (int)cell.Width, (int)cell.Height);
        Raylib.ClearBackground(new Color(0, 0, 0, 0));
        Raylib.EndScissorMode();
        paint();
        Raylib.EndTextureMode();
        Scene.Resume = null;
    }

    /// <summary>Copies a place at half its size. Half pixels of the screen are whole ones here, so pictures stay sharp and move as smoothly as the board.</summary>
    public void Copy(Rectangle cell, float left, float top, float alpha = 1)
    {
        var a = (byte)(255 * alpha);
        Raylib.DrawTexturePro(page.Texture, new(cell.X, page.Texture.Height - cell.Y - cell.Height, cell.Width, -cell.Height),
            new(MathF.Round(left * 2) / 2, MathF.Round(top * 2) / 2, cell.Width / 2, cell.Height / 2), default, 0, new(a, a, a, a));
    }
}
