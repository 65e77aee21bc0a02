import type { DesignTemplate } from '../../domain/presentations/templates';
import type { Paragraph } from './fit-text';

/** The two kinds of text in a template's faces, and in its text colour unless `more` names another. */
export function textStyles({ fonts, colors }: DesignTemplate) {
  const style =
    (face: string, bold: boolean) =>
    (text: string, size: number, more?: Partial<Paragraph>): Paragraph => ({
      text,
      size,
      face,
      bold,
      color: colors.text,
      ...more,
    });
  return { heading: style(fonts.heading, true), body: style(fonts.body, false) };
}

export const SEPARATOR = '  •  ';
export const BRAND = 'SIVRA';
