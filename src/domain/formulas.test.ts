import { expect, it } from 'vitest';
import { withoutLatex } from './formulas';

it.each([
  [String.raw`$$\frac{a}{b} + \frac{c}{d} = \frac{ad + bc}{bd}$$`, 'a/b + c/d = (ad + bc)/(bd)'],
  [
    String.raw`Ang $2^{3} = 8$, \(\sqrt{16} = 4\) at $1\frac{3}{4} \neq \dfrac12$`,
    'Ang 2³ = 8, √16 = 4 at 1 3/4 ≠ 1/2',
  ],
  [
    String.raw`$y = \frac{2}{3}x + \frac{1}{2} b$, $\frac{4}{3}\pi r^3$, \frac{1}{2} a cup`,
    'y = (2/3)x + 1/2 b, (4/3)π r³, 1/2 a cup',
  ],
  [String.raw`\frac{1}{2} \times \frac{3}{3} at 2\times3`, '1/2 × 3/3 at 2×3'],
  [String.raw`CO$_2$ + H$_2$O $\rightarrow$ C$_6$H$_{12}$O$_6$`, 'CO₂ + H₂O → C₆H₁₂O₆'],
  [String.raw`\[v = \frac{\text{distance}}{\text{time}}\] at $90^\circ$`, 'v = distance/time at 90°'],
  [String.raw`$x = \frac{-b \pm \sqrt{b^2 - 4ac}}{2a}$`, 'x = (-b ± √(b² - 4ac))/(2a)'],
  [String.raw`Solve for $x$: $x + 5 = 10$, $a_1 \leq \pi r^2$.`, 'Solve for x: x + 5 = 10, a₁ ≤ π r².'],
  [
    String.raw`Ang $I = \$1000 \times 5\% = \$50$ at \$7, $\$8$, 5\% nito`,
    'Ang I = $1000 × 5% = $50 at $7, $8, 5% nito',
  ],
  [
    String.raw`$\sqrt2$, $\{x \mid x > 0\}$, $\ce{2H2 + O2 -> 2H2O}$, $\overrightarrow{AB}$`,
    '√2, {x | x > 0}, 2H₂ + O₂ → 2H₂O, ray AB',
  ],
  [
    String.raw`$25^\circ\text{C}$, $3\times\text{base}$, $0.1\overline{6}$, $x \in \mathbb{R}$, $₱1,250.00$, 9^\circ\text{C}`,
    '25°C, 3×base, 0.1666…, x ∈ R, ₱1,250.00, 9°C',
  ],
  [
    String.raw`$f(x) = \begin{cases} x & x>0 \\ 2\frac{x}{3} & x \le 0 \end{cases}$`,
    'f(x) = x, x>0 \n 2(x/3), x ≤ 0',
  ],
  [
    String.raw`$2x = \underline{\hspace{1cm}}$, $\binom{5}{2}$, $6\text{CO}_2 \xrightarrow{\text{light}} 6\text{O}_2$`,
    '2x = ____, C(5, 2), 6CO₂ —light→ 6O₂',
  ],
  [
    String.raw`$m = \frac{\text{rise}}{\text{run}} = \frac{\Delta y}{\Delta x}$, $Q_d = 60$`,
    'm = rise/run = Δy/Δx, Qd = 60',
  ],
  ['6.02 × 10^{23} at CO_{2}', '6.02 × 10²³ at CO₂'],
  [
    String.raw`1$\frac{1}{2}$ cups, $1{,}500$, $2^10$, $C_6H_12O_6$, $(f \circ g)(x)$, $37^{\circ C}$, $p \lor \neg q$`,
    '1 1/2 cups, 1,500, 2¹⁰, C₆H₁₂O₆, (f ∘ g)(x), 37°C, p ∨ ¬ q',
  ],
  [String.raw`90^\circ, \sum_{i=1}^{n} i`, '90°, ∑ᵢ₌₁ⁿ i'],
  [String.raw`\begin{pmatrix} 1 & 2 \\ 3 & 4 \end{pmatrix}`, '1 2 \n 3 4'],
  ['3 \times 2 = \frac{12}{2} = \boxed{6}, \tan 45^\\circ', '3 × 2 = 12/2 = 6, tan 45°'],
  [
    String.raw`Ang mean na $\bar{x}$ o $\overline x_1$, $\hat{p}$, $\frac{\bar{x}}{2}$, $\overline{A \cup B} = \overline{A} \cap \overline{B}$`,
    'Ang mean na x̄ o x̄₁, p̂, x̄/2, (A ∪ B)′ = Ā ∩ B̄',
  ],
  [
    String.raw`Line segment \overline{AB}: $m\overline{AB} = 5$, $\overline{\text{CD}} \cong \overleftrightarrow{EF}$; ray $\overrightarrow{PQ}$, $\overset{\frown}{AB}$`,
    'Line segment AB: m segment AB = 5, segment CD ≅ line EF; ray PQ, arc AB',
  ],
  [
    String.raw`$\bar{x} = \frac{\sum_{i=1}^{n} x_i}{n}$, $\frac{x^{1/2}}{a_n}$, $_nC_r$, $\angle{ABC}$, $\overset{\longleftrightarrow}{AB}$`,
    'x̄ = (∑ᵢ₌₁ⁿ xᵢ)/n, (x^(1/2))/aₙ, ₙCᵣ, ∠ABC, line AB',
  ],
  [
    String.raw`$\overleftrightarrow{m} \parallel \overleftrightarrow{n}$, $\triangle ABC$, $\frac{AB}{XY} = 5\text{ cm}$`,
    'line m ∥ line n, △ABC, AB/XY = 5 cm',
  ],
  [
    String.raw`$\frac{\cancel{6}}{12}$, $\lvert -7 \rvert = \left| {-7} \right|$, $\square + 5$, $m\angle A = \ang{45}$, \cos\theta, $\textcolor{red}{x}$, $f^\prime(x)$`,
    '6/12, |-7| = |-7|, □ + 5, m∠A = 45°, cos θ, x, f′(x)',
  ],
])('writes the formulas of "%s" as people do', (text, plain) => expect(withoutLatex(text)).toBe(plain));

it.each([
  'It costs $5 and $10.',
  'From $5-$10, or US$5 to US$20',
  'The cell $A$1 and the range $A$1:$B$5',
  'Item | Price ($) | Total ($)',
  'She paid ($____/$10) and $____ more',
  'echo $first_name.$last_name, $a.$b',
  'Gastos: $1,500 (≈ ₱85,000); A. $5 B. $10 C. $15',
  String.raw`Open C:\Users\pi\times\in.txt`,
  String.raw`{"text":"\\frac{1}{2}"}`,
  'Type `$x^2$`',
  'Save as plan_{name}',
  'One\n\ttwo\r\nthree',
])('leaves "%s" as it is', text => expect(withoutLatex(text)).toBe(text));
